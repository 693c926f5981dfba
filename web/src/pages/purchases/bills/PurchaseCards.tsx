/*
 * Draws the cards of a purchase's detail page from the view the page has loaded: received pairs,
 * returns, price warnings, the supplier's bill, and the money side with payments and input GST.
 * The cards fetch no purchase data and change nothing; they take their parts of the view as props.
 * Some leave themselves out by returning null when they have nothing to show or the viewer may not
 * see costs, so the page can place them without testing for that.
 */
import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { Purchase, PurchaseDetailView, PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { billRows, slabRows, totalRow } from '../documents/amountRows.tsx';
import { ArticleGroupsCard, GroupValue, SizeRowsTable } from '../documents/ArticleGroups.tsx';
import { Caption } from '../documents/Caption.tsx';
import { LandingCost } from '../documents/LandingCost.tsx';
import { linkRow, StartButton, supplierRow } from '../documents/links.tsx';
import { PriceWarnings } from '../documents/PriceWarnings.tsx';
import { useCanSeeCost } from '../purchasing.ts';

interface Props {
  view: PurchaseDetailView;
}

/**
 * The group supplies the heading figure, and the inner function draws its sizes. Billed, free and
 * returned pairs are separate rows over the same sizes, so free pairs are not mixed into the
 * billed quantity.
 */
export function ReceivedPairsCard({ view: { purchase, groups } }: Props) {
  const t = useT();
  return (
    <ArticleGroupsCard
      title={t('purchases.detail.items')}
      summary={pairsText(purchase.pairs)}
      groups={groups}
      value={(group) => <GroupValue value={group.taxable} rate={group.rate} noRate={t('purchases.detail.sizeRates')} />}
    >
      {({ sizes, qty, free, returned, landingCost }) => (
        <>
          <SizeRowsTable
            sizes={sizes}
            rows={[
              { label: t('purchases.entry.billed'), qty },
              { label: t('purchases.entry.free'), qty: free, tone: 'good' },
              { label: t('purchases.detail.returned'), qty: returned, tone: 'alert' },
            ]}
          />
          <LandingCost cost={landingCost} />
        </>
      )}
    </ArticleGroupsCard>
  );
}

/**
 * The list is open to viewers without the cost right; only the amount on the right is withheld. It
 * is also left out when the total is null, while a total of 0 is shown.
 */
export function ReturnsCard({ returns }: Pick<PurchaseDetailView, 'returns'>) {
  const t = useT();
  const seeCost = useCanSeeCost();
  if (returns.length === 0) return null;
  return (
    <SectionCard flush title={t('purchases.returns.title')}>
      {returns.map(({ id, number, date, pairs, total }) => (
        <ListRow
          key={id}
          to={path`/purchases/returns/${id}`}
          title={number}
          sub={joinParts(formatDate(date), pairsText(pairs))}
          right={seeCost && total != null && formatRupees(total)}
        />
      ))}
    </SectionCard>
  );
}

export function PriceCheckCard({ pricing }: { pricing: readonly PurchasePricingRow[] }) {
  const t = useT();
  const seeCost = useCanSeeCost();
  // `every` is true for an empty list, so a purchase without pricing rows shows no card. Once one
  // row has a warning, all the rows are handed to PriceWarnings, including those without any.
  if (!seeCost || pricing.every((row) => row.warnings.length === 0)) return null;
  return (
    <SectionCard title={t('purchases.price.check')}>
      {pricing.map((row) => (
        <PriceWarnings key={row.articleId} pricing={row} named />
      ))}
    </SectionCard>
  );
}

/**
 * Rows for optional facts turn into a falsy value when the fact is missing, so the list keeps a
 * fixed order without gaps to manage here. The bill date and the date of receipt are separate
 * fields and may differ.
 */
export function SupplierBillCard({ view: { purchase, supplier, location, order } }: Props) {
  const t = useT();
  return (
    <SectionCard title={t('purchases.detail.bill')}>
      <DefinitionList
        rows={[
          supplierRow(purchase),
          supplier.gstin && [t('purchases.suppliers.gstin'), supplier.gstin],
          [t('purchases.billNo'), purchase.billNo],
          [t('purchases.billDate'), formatDate(purchase.billDate)],
          [t('purchases.received'), formatDate(purchase.date)],
          location && [t('footwear.location'), location.name],
          order && linkRow(t('purchases.orders.one'), order.number, path`/purchase-orders/${order.id}`),
          purchase.staffName && [t('purchases.detail.by'), purchase.staffName],
          purchase.notes && [t('common.notes'), purchase.notes],
        ]}
      />
    </SectionCard>
  );
}

/**
 * Returns the last part of a message key under `purchases.detail`, so the three results must keep
 * matching messages there. Available credit wins, and needsGstin is looked at only when there is
 * none.
 */
function creditText({ creditAvailable, needsGstin }: NonNullable<PurchaseDetailView['inputGst']>) {
  if (creditAvailable) return 'creditYes';
  return needsGstin ? 'creditNeedsGstin' : 'creditNo';
}

export function BillMoneyCards({ view: { purchase, balance, inputGst } }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();
  // Stands after the hooks, which must run on every render. A null total hides all the money
  // cards, even for someone who may see costs.
  if (!seeCost || purchase.total == null) return null;
  // Built on each render but placed in the list only when the returned amount is not zero. There
  // Boolean turns an amount of 0 into false, so that the number itself does not end up among the
  // rows. Further down, consignment purchases get no payments card, and the GST card needs a tax
  // above 0.
  const returned = <Box sx={{ color: THEME_COLOURS.alert }}>− {formatRupees(purchase.returnedAmount)}</Box>;
  return (
    <>
      <SectionCard title={t('purchases.form.totals')}>
        <DefinitionList
          figures
          rows={[
            ...billRows(purchase),
            Boolean(purchase.returnedAmount) && [t('purchases.detail.returnedValue'), returned],
          ]}
        />
      </SectionCard>
      {!purchase.consignment && (
        <PaymentsCard purchase={purchase} payments={purchase.payments ?? []} balance={balance} />
      )}
      {inputGst && inputGst.gst > 0 && (
        <SectionCard title={t('purchases.inputGst')}>
          <DefinitionList figures rows={[...slabRows(inputGst.slabs), totalRow(t('common.total'), inputGst.gst)]} />
          <Caption>{t(`purchases.detail.${creditText(inputGst)}`)}</Caption>
        </SectionCard>
      )}
    </>
  );
}

interface PaymentsProps {
  purchase: Purchase;
  payments: readonly Payment[];
  /**
   * Null or undefined means the balance is not known, which is different from 0, meaning fully
   * paid.
   */
  balance: number | null | undefined;
}

function PaymentsCard({ purchase: { dueDate, supplierId, status }, payments, balance }: PaymentsProps) {
  const t = useT();
  // The return type makes each literal a label and value pair; without it TypeScript would infer a
  // plain array of strings.
  const rows = payments.map(({ mode, txnRef, amount }): DefinitionRow => [
    joinParts(t(`common.payModes.${mode}`), txnRef),
    formatRupees(amount),
  ]);
  // The balance picks what is shown. At exactly 0 the paid chip appears; above 0 the credit row
  // appears, with the due date if there is one, and the pay button only while the status is
  // ACTIVE. A missing or negative balance shows neither chip nor credit row, just the payments.
  return (
    <SectionCard
      title={t('purchases.pay.title')}
      actions={balance === 0 && <ToneChip tone="success" label={t('purchases.status.PAID')} />}
    >
      <Stack spacing={1}>
        {rows.length > 0 ? (
          <DefinitionList figures rows={rows} />
        ) : (
          <Caption>{t('purchases.detail.noPayment')}</Caption>
        )}
        {balance != null && balance > 0 && (
          <>
            <DefinitionList figures rows={[totalRow(t('purchases.detail.onCredit'), balance, THEME_COLOURS.alert)]} />
            {dueDate && <Caption>{t('purchases.detail.due', { date: formatDate(dueDate) })}</Caption>}
            {status === 'ACTIVE' && (
              <StartButton variant="outlined" to={path`/suppliers/${supplierId}?pay=1`}>
                {t('purchases.suppliers.pay')}
              </StartButton>
            )}
          </>
        )}
      </Stack>
    </SectionCard>
  );
}
