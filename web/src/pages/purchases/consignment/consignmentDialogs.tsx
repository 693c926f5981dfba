import type { ConsignmentLot, ConsignmentSettlementPreview } from '@mirvo/domain/api/consignment.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { leadByEnter } from '#hands/pressKey.ts';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { cleanPaymentRows, type PaymentRow, sumPayments } from '#topics/payments/paymentRows.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { shownFigures, useShownFigures } from '#ui/shownFigures.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { rowUnlessZero, totalRow } from '../documents/amountRows.tsx';
import { PurchasePaymentRows } from '../entry/PurchasePaymentRows.tsx';
import { refreshPurchasing } from '../purchasing.ts';
import { consignmentReportQuery, returnConsignment, settleConsignment, settlementQuery } from './api.ts';
import { inHandText } from './consignmentTables.tsx';

interface Props {
  supplierId: string;
  onClose: () => void;
}

export function ConsignmentSettleDialog({ supplierId, onClose }: Props) {
  const t = useT();
  const preview = useQuery(settlementQuery(supplierId));
  const [rows, setRows] = useState<PaymentRow[]>([]);
  const payments = cleanPaymentRows(rows);
  const overpaid = sumPayments(payments) > (preview.data?.total ?? 0);
  return (
    <FormDialog
      title={t('purchases.consignment.settleTitle')}
      submitLabel={t('purchases.consignment.confirmSettle')}
      canSubmit={Boolean(preview.data?.pairs) && !overpaid}
      pending={preview.isLoading}
      onSubmit={(id) => settleConsignment({ id, supplierId, payments: payments.length > 0 ? payments : undefined })}
      source={shownFigures(settlementQuery(supplierId), ({ lines }) => lines)}
      success={({ number, total }) => t('purchases.consignment.settled', { number, amount: formatRupees(total) })}
      refresh={refreshPurchasing}
      onClose={onClose}
    >
      <Loaded query={preview}>
        {(sold) =>
          !sold.pairs ? (
            <Alert severity="info">{t('purchases.consignment.nothingSold')}</Alert>
          ) : (
            <>
              <SoldPairs sold={sold} />
              <Typography variant="subtitle2">{t('purchases.pay.now')}</Typography>
              <PurchasePaymentRows rows={rows} onChange={setRows} max={sold.total} />
              {overpaid && (
                <Typography variant="body2" color="error">
                  {t('purchases.pay.tooMuch')}
                </Typography>
              )}
            </>
          )
        }
      </Loaded>
    </FormDialog>
  );
}

function SoldPairs({ sold }: { sold: ConsignmentSettlementPreview }) {
  const t = useT();
  return (
    <>
      <Hint>{t('purchases.consignment.settleHelp')}</Hint>
      <Card>
        {sold.lines.map((line) => (
          <ListRow
            key={line.lotId}
            title={describePair(line)}
            sub={t('purchases.consignment.soldAt', { count: line.toSettle, rate: formatRupees(line.rate) })}
            right={formatRupees(line.taxable)}
          />
        ))}
      </Card>
      <DefinitionList
        figures
        rows={[
          [t('common.pairs'), formatCount(sold.pairs)],
          [t('purchases.taxable'), formatRupees(sold.taxable)],
          rowUnlessZero(t('purchases.gst'), sold.gst),
          totalRow(t('purchases.consignment.payable'), sold.total),
        ]}
      />
    </>
  );
}

export function ConsignmentReturnDialog({ supplierId, lots, onClose }: Props & { lots: readonly ConsignmentLot[] }) {
  const t = useT();
  const form = useForm<{ which: 'ALL' | 'SOME'; note: string }>({ which: 'ALL', note: '' });
  const typed = useForm<Record<string, number | null>>({});
  const all = form.values.which === 'ALL';
  const unsold = lots.filter((lot) => lot.inHand > 0);
  const lines = unsold
    .map(({ lotId, inHand }) => ({ lotId, qty: all ? inHand : (typed.values[lotId] ?? 0) }))
    .filter(({ qty }) => qty > 0);
  const count = sumOf(lines, ({ qty }) => qty);
  const source = useShownFigures(consignmentReportQuery(supplierId), ({ suppliers: [stock] }) =>
    stock?.lots?.map((lot) => [lot.lotId, all ? lot.inHand : lot.returned]),
  );
  return (
    <FormDialog
      title={t('purchases.consignment.returnTitle')}
      submitLabel={t('purchases.consignment.confirmReturn', { count })}
      canSubmit={count > 0}
      onSubmit={(id) =>
        returnConsignment({ id, supplierId, ...(all ? { all } : { lines }), note: blankToNull(form.values.note) })
      }
      source={source}
      success={({ number, pairs }) => t('purchases.consignment.returnedToast', { number, count: pairs })}
      refresh={refreshPurchasing}
      onClose={onClose}
    >
      {unsold.length === 0 ? (
        <Alert severity="info">{t('purchases.consignment.nothingInHand')}</Alert>
      ) : (
        <>
          <ChoiceChips
            aria-label={t('common.pairs')}
            options={[
              { value: 'ALL', label: t('purchases.consignment.returnAll') },
              { value: 'SOME', label: t('purchases.consignment.returnSome') },
            ]}
            {...form.field('which')}
          />
          <Card onKeyDown={leadByEnter}>
            {unsold.map((lot) => (
              <ListRow
                key={lot.lotId}
                title={describePair(lot)}
                sub={joinParts(inHandText(lot), lot.purchaseNumber)}
                right={
                  all ? (
                    lot.inHand
                  ) : (
                    <IntegerField
                      autoFocus={lot === unsold[0]}
                      aria-label={describePair(lot)}
                      max={lot.inHand}
                      {...typed.field(lot.lotId)}
                      sx={{ width: 80 }}
                    />
                  )
                }
              />
            ))}
          </Card>
          <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
        </>
      )}
    </FormDialog>
  );
}
