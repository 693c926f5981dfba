/*
 * Draws the money side of a day's summary: the cash drawer, payment modes, bills, other money,
 * expenses and day book heads. The drawer and bills cards are always drawn, while the other four
 * return null when they have nothing to show. Amounts are printed as the summary gives them; this
 * code filters, orders and labels them but does no adding up. Tables with a narrowRow repeat the
 * same figures in a stacked form, so a new column has to be added in both places.
 */
import type { DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import { modesInUse, OTHER_MONEY } from '@mirvo/domain/dayClose.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { t, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { expenseHeadLabel } from '#topics/reports/expenses.ts';
import { reportCategoryLabel, reportModeLabel } from '#topics/reports/labels.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { pairsText } from '../texts.ts';
import { Caption, DayCloseTable, moneyRow, rowUnlessZero } from './blocks.tsx';

/**
 * Serves both as the look of a money row and as the style of a plain span, since each of them
 * takes a color property.
 */
const ALERT = { color: THEME_COLOURS.alert };

/**
 * Accepts any record with a count and a value, which lets retail, wholesale and cancelled bills
 * share one wording.
 */
const tally = ({ count, value }: { count: number; value: number }) =>
  joinParts(formatCount(count), formatRupees(value));

/**
 * A plain function cannot call the useT hook, so this one uses the imported t, which the
 * components below shadow with their own. The figure's name is part of the message key: 'in' looks
 * up dayclose.in.
 */
const figureText = (figure: 'opening' | 'in' | 'out', amount: number) =>
  `${t(`dayclose.${figure}`)} ${formatRupees(amount)}`;

/**
 * Categories with no movement either way are left out of the table. One with 500 in and 0 out
 * stays, and its zero becomes null so that the cell is not given a figure. The expected cash is
 * taken from the summary and not recomputed from the three rows above it.
 */
export function CashDrawer({ cash }: DayCloseSummary) {
  const t = useT();
  return (
    <SectionCard title={t('dayclose.sec.cash')}>
      <DefinitionList
        figures
        rows={[
          moneyRow(t('dayclose.opening'), cash.opening),
          moneyRow(t('dayclose.cashIn'), cash.in, { color: THEME_COLOURS.success }),
          moneyRow(t('dayclose.cashOut'), cash.out, ALERT),
          moneyRow(t('dayclose.expected'), cash.expected, { bold: true, size: 17 }),
        ]}
      />
      <DayCloseTable
        rows={Object.entries(cash.byCategory).filter(([, flow]) => flow.in || flow.out)}
        columns={[
          { header: t('dayclose.head'), cell: ([head]) => reportCategoryLabel(head) },
          { header: t('dayclose.in'), money: ([, flow]) => flow.in || null },
          { header: t('dayclose.out'), money: ([, flow]) => flow.out || null },
        ]}
      />
    </SectionCard>
  );
}

/**
 * modesInUse decides which modes are listed, and with none the whole card goes. Zeros are passed
 * on as they are here, so a listed mode has all four of its figures.
 */
export function MoneyByMode({ byMode }: DayCloseSummary) {
  const t = useT();
  const rows = modesInUse(byMode);
  if (rows.length === 0) return null;
  return (
    <SectionCard title={t('dayclose.sec.modes')}>
      <DayCloseTable
        rows={rows}
        columns={[
          { header: t('dayclose.mode'), cell: (row) => reportModeLabel(row.mode) },
          { header: t('dayclose.opening'), money: (row) => row.opening },
          { header: t('dayclose.in'), money: (row) => row.in },
          { header: t('dayclose.out'), money: (row) => row.out },
          { header: t('dayclose.closing'), money: (row) => row.closing, bold: true },
        ]}
        narrowRow={(row) => (
          <ListRow
            title={reportModeLabel(row.mode)}
            sub={
              <>
                <div>{figureText('opening', row.opening)}</div>
                <div>{figureText('in', row.in)}</div>
                <div>{figureText('out', row.out)}</div>
              </>
            }
            right={formatRupees(row.closing)}
            rightSub={t('dayclose.closing')}
          />
        )}
      />
    </SectionCard>
  );
}

/**
 * The cancelled row depends on cancelled.count, while the table of cancelled bills depends on
 * cancelled.rows. They are separate fields, so either can appear without the other. The button
 * opens the invoice list with the day as both start and end of its range.
 */
export function Bills({ date, bills, cancelled, salesByTender }: DayCloseSummary) {
  const t = useT();
  // The retail and wholesale rows come as a pair. On a day without wholesale bills both are
  // dropped and the overall bill count stands alone.
  const hasWholesale = bills.wholesale.count > 0;
  const cancelledTally = <span style={ALERT}>{tally(cancelled)}</span>;
  return (
    <SectionCard
      title={t('dayclose.sec.bills')}
      actions={
        <Button size="small" component={Link} to={path`/invoices?from=${date}&to=${date}`} sx={{ my: -1 }}>
          {t('dayclose.viewBills')}
        </Button>
      }
    >
      <DefinitionList
        figures
        rows={[
          [t('dayclose.billCount'), joinParts(formatCount(bills.count), pairsText(bills.pairs))],
          hasWholesale && [t('dayclose.retailBills'), tally(bills.retail)],
          hasWholesale && [t('dayclose.wholesaleBills'), tally(bills.wholesale)],
          moneyRow(t('dayclose.sales'), bills.value, { bold: true }),
          moneyRow(t('dayclose.taxable'), bills.taxable),
          moneyRow(t('dayclose.gst'), bills.gst),
          moneyRow(t('dayclose.moneyReceived'), bills.moneyReceived),
          rowUnlessZero(t('dayclose.udhaarGiven'), bills.udhaarGiven, ALERT),
          cancelled.count > 0 && [t('dayclose.cancelledBills'), cancelledTally],
        ]}
      />
      {salesByTender.length > 0 && <Caption>{t('dayclose.byTender')}</Caption>}
      <DayCloseTable
        rows={salesByTender}
        columns={[
          { header: t('dayclose.mode'), cell: (row) => reportModeLabel(row.mode) },
          { header: t('dayclose.bills'), count: (row) => row.bills },
          { header: t('dayclose.amount'), money: (row) => row.amount },
        ]}
      />
      {cancelled.rows.length > 0 && <Caption>{t('dayclose.cancelledBills')}</Caption>}
      <DayCloseTable
        rows={cancelled.rows}
        rowLink={(bill) => path`/invoices/${bill.id}`}
        columns={[
          { header: t('dayclose.billNo'), cell: (bill) => bill.number },
          { header: t('dayclose.amount'), money: (bill) => bill.total },
          { header: t('dayclose.cancelledBy'), cell: (bill) => bill.cancelledByName || '—' },
          { header: t('dayclose.reason'), cell: (bill) => bill.reason || '—' },
        ]}
      />
    </SectionCard>
  );
}

/**
 * Takes the summary whole because the figures are looked up by name. Each name in OTHER_MONEY
 * needs a number under that key in the summary and a message under dayclose.money.
 */
export function OtherMoney(summary: DayCloseSummary) {
  const t = useT();
  const rows = OTHER_MONEY.map((figure) => rowUnlessZero(t(`dayclose.money.${figure}`), summary[figure]));
  // Zero figures have become false by now, so amounts of 0, 0 and 300 leave one real row and the
  // card is shown. If all are zero there is no card.
  if (!rows.some(Boolean)) return null;
  return (
    <SectionCard title={t('dayclose.sec.otherMoney')}>
      <DefinitionList figures rows={rows} />
    </SectionCard>
  );
}

/**
 * The test is on the number of entries, not on the total, so expenses that sum to 0 are still
 * listed.
 */
export function Expenses({ expenses }: DayCloseSummary) {
  const t = useT();
  if (expenses.count === 0) return null;
  return (
    <SectionCard title={joinParts(t('dayclose.sec.expenses'), formatRupees(expenses.total))}>
      <DayCloseTable
        rows={expenses.byHead}
        columns={[
          { header: t('dayclose.head'), cell: (row) => expenseHeadLabel(row.head) },
          { header: t('dayclose.entries'), count: (row) => row.count },
          { header: t('dayclose.amount'), money: (row) => row.amount },
        ]}
      />
    </SectionCard>
  );
}

/**
 * A head whose net is 0 keeps its row, unlike the drawer's table, which drops categories without
 * movement. Only a day with no categories at all hides the card.
 */
export function DayBookHeads({ byCategory }: DayCloseSummary) {
  const t = useT();
  // Largest movement first, whichever way the money went: nets of 200, -900 and 50 come out as
  // -900, 200, 50. The sort makes a new array, and equal sizes keep the order they had in the
  // summary.
  const rows = Object.entries(byCategory).toSorted(([, a], [, b]) => Math.abs(b.net) - Math.abs(a.net));
  if (rows.length === 0) return null;
  return (
    <SectionCard title={t('dayclose.sec.dayBook')}>
      <DayCloseTable
        rows={rows}
        columns={[
          { header: t('dayclose.head'), cell: ([head]) => reportCategoryLabel(head) },
          { header: t('dayclose.in'), money: ([, flow]) => flow.in },
          { header: t('dayclose.out'), money: ([, flow]) => flow.out },
          { header: t('dayclose.net'), money: ([, flow]) => flow.net, bold: true },
        ]}
        narrowRow={([head, flow]) => (
          <ListRow
            title={reportCategoryLabel(head)}
            sub={joinParts(figureText('in', flow.in), figureText('out', flow.out))}
            right={formatRupees(flow.net)}
            rightSub={t('dayclose.net')}
          />
        )}
      />
    </SectionCard>
  );
}
