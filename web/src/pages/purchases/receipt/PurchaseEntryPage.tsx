import type { PurchaseDetailView } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { EnteredBillDialog } from '#topics/suppliers/EnteredBill.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsWideScreen } from '#ui/screen.ts';
import { SaveFoot, SideColumn } from '#ui/SideColumn.tsx';
import { StartAfresh } from '#ui/StartAfresh.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { MissingEntry } from '../entry/fields.tsx';
import { PurchaseLinesGrid } from '../grid/PurchaseLinesGrid.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { type ReceiptStart, receiveDraftQuery } from './api.ts';
import { MakerBarcodesCard } from './BarcodeCaptureDialog.tsx';
import { BillHeaderCard, ChargesCard, PaymentCard } from './ReceiptCards.tsx';
import { SavedPurchase } from './SavedPurchase.tsx';
import { TotalsPanel } from './TotalsPanel.tsx';
import { typedReceipts, useReceipt } from './useReceipt.ts';

/** One goods receipt after another. The next keeps the supplier, date and location of the last. */
export function PurchaseEntryPage() {
  const [params] = useSearchParams();
  const orderId = params.get('order');
  const navigate = useNavigate();
  const [saved, setSaved] = useState<PurchaseDetailView | null>(null);
  const [kept, setKept] = useState<ReceiptStart | null>(null);

  function keep(view: PurchaseDetailView, next: ReceiptStart) {
    setSaved(view);
    setKept(next);
  }

  function startNext() {
    setSaved(null);
    if (orderId) void navigate('/purchases/new', { replace: true });
  }

  if (saved) return <SavedPurchase view={saved} onChange={setSaved} onNew={startNext} />;
  if (orderId && !kept) return <OrderReceipt key={orderId} orderId={orderId} onSaved={keep} />;
  return <TypedReceipt start={kept ?? { supplierId: params.get('supplier') }} onSaved={keep} />;
}

/** Gets what was saved, and what the next receipt starts with. */
type OnSaved = (view: PurchaseDetailView, next: ReceiptStart) => void;

function OrderReceipt({ orderId, onSaved }: { orderId: string; onSaved: OnSaved }) {
  const t = useT();
  const draft = useQuery(receiveDraftQuery(orderId, useCanSeeCost()));
  return (
    <Loaded
      query={draft}
      errorHeader={<PageHeader title={t('purchases.form.receiveTitle')} back={path`/purchase-orders/${orderId}`} />}
    >
      {(start) => <TypedReceipt start={start} onSaved={onSaved} />}
    </Loaded>
  );
}

interface ReceiptProps {
  start: ReceiptStart;
  onSaved: OnSaved;
}

function TypedReceipt({ start: given, onSaved }: ReceiptProps) {
  const { start, startAfresh } = typedReceipts.useStart(given);
  return <ReceiptForm key={start.id} start={start} onSaved={onSaved} onAfresh={startAfresh} />;
}

const COLUMNS = {
  display: 'grid',
  gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: 'minmax(0, 2fr) minmax(0, 1fr)' },
  columnGap: 2,
  alignItems: 'start',
};

function ReceiptForm({ start, onSaved, onAfresh }: ReceiptProps & { onAfresh: () => void }) {
  const t = useT();
  const wide = useIsWideScreen();
  const receipt = useReceipt(start, onSaved);
  const { form, duplicate } = receipt;
  const { value: blocks, onChange: setBlocks } = form.field('blocks');
  return (
    <>
      <PageHeader
        title={t(receipt.orderId ? 'purchases.form.receiveTitle' : 'purchases.new')}
        back="/purchases"
        actions={
          receipt.kept.isBegun && (
            <StartAfresh
              onConfirm={() => {
                receipt.kept.forget();
                onAfresh();
              }}
            />
          )
        }
      />
      <Box sx={COLUMNS}>
        <div>
          <BillHeaderCard receipt={receipt} />
          <PurchaseLinesGrid
            autoFocus={wide && receipt.startsAt === 'articles'}
            blocks={blocks}
            onChange={setBlocks}
            supplier={receipt.supplier.value}
            bill={receipt.terms}
          />
          <ChargesCard form={form} />
          <MakerBarcodesCard blocks={blocks} onChange={setBlocks} />
        </div>
        <SideColumn from="md">
          {/* First, since a low window shows no more: a bill paid in cash would be left on credit. */}
          <PaymentCard receipt={receipt} />
          <TotalsPanel receipt={receipt} />
          <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} sx={{ mb: 1 }} />
          <SaveFoot>
            <ErrorAlert error={receipt.error} />
            {receipt.tried && <MissingEntry hasSupplier={receipt.supplier.value !== null} pairs={receipt.pairs} />}
            {receipt.overpaid && (
              <Typography variant="body2" color="error" sx={{ mb: 1 }}>
                {joinParts(
                  t('purchases.pay.paying', { amount: formatRupees(receipt.paid) }),
                  t('purchases.pay.tooMuch'),
                )}
              </Typography>
            )}
            <Button fullWidth size="large" variant="contained" loading={receipt.saving} onClick={() => receipt.save()}>
              {t('purchases.form.save')}
            </Button>
            {wide && (
              <Typography variant="caption" component="p" color="textSecondary" sx={{ mt: 0.5, textAlign: 'center' }}>
                {t('purchases.form.keys')}
              </Typography>
            )}
          </SaveFoot>
        </SideColumn>
      </Box>
      {duplicate && (
        <EnteredBillDialog
          entered={duplicate}
          billNo={form.values.billNo}
          onSave={() => receipt.save(true)}
          onClose={receipt.closeDuplicate}
        />
      )}
    </>
  );
}
