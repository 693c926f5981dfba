import type { PurchaseOrderView } from '@mirvo/domain/api/purchaseOrders.ts';
import { isOrderOpen } from '@mirvo/domain/purchasing.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { openExternalUrl } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { purchaseOrderText } from '#topics/print/slip/purchasePapers.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { StartButton } from '../documents/links.tsx';
import { printPurchaseOrder } from '../documents/printPapers.ts';
import { refreshPurchasing } from '../purchasing.ts';
import { cancelOrder, setExpectedDate } from './api.ts';

export interface OrderProps {
  view: PurchaseOrderView;
  onChange: (view: PurchaseOrderView) => void;
}

export function OrderActions({ view: { order, supplier, groups }, onChange }: OrderProps) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const runSlipPrint = useSlipPrint();
  const paper = { ...order, supplier, groups };
  const closesShort = order.receivedPairs > 0;
  const endLabel = t(closesShort ? 'purchases.orders.closeShort' : 'purchases.orders.cancel');

  const print = () =>
    runSlipPrint((shop, { lang }) => printPurchaseOrder(paper, shop, lang, { showRates: special('seeCost') }));
  const send = () =>
    runSlipPrint(async (shop, { lang }) =>
      openExternalUrl(whatsAppChatLink(supplier.phone, purchaseOrderText(paper, shop, lang))),
    );

  return (
    <>
      {isOrderOpen(order) && (
        <StartButton to={path`/purchases/new?order=${order.id}`}>{t('purchases.orders.receive')}</StartButton>
      )}
      <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={print}>
        {t('common.print')}
      </Button>
      <Button variant="outlined" startIcon={<WhatsAppIcon />} onClick={send}>
        {t('common.whatsapp')}
      </Button>
      <CancelForReason
        offered={isOrderOpen(order) && can('purchases', 'edit')}
        variant="outlined"
        label={endLabel}
        title={t(closesShort ? 'purchases.orders.closeShortTitle' : 'purchases.orders.cancelTitle', {
          number: order.number,
        })}
        body={closesShort && t('purchases.orders.closeShortBody', { count: order.pendingPairs })}
        onConfirm={(reason) => cancelOrder(order.id, reason)}
        refresh={refreshPurchasing}
        onSuccess={onChange}
      />
    </>
  );
}

/** The date can be changed until the first pairs come. */
export function EditExpectedDate({ view: { order }, onChange }: OrderProps) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [date, setDate] = useState<string | null>(null);
  if (order.status !== 'OPEN' || !can('purchases', 'edit')) return null;
  return (
    <>
      <Button size="small" onClick={() => setDate(order.expectedDate ?? '')}>
        {t('common.edit')}
      </Button>
      <FormDialog
        compact
        maxWidth="xs"
        open={date !== null}
        title={t('purchases.orders.expected')}
        onSubmit={() => setExpectedDate(order.id, date || null)}
        refresh={refreshPurchasing}
        onSuccess={onChange}
        onClose={() => setDate(null)}
      >
        <DateField autoFocus clearable label={t('common.date')} value={date} onChange={setDate} />
      </FormDialog>
    </>
  );
}
