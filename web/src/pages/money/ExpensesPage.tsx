/*
 * Lists the expenses of a date range with their total and a sum per head, and lets staff with the
 * right add or cancel one. One query feeds the totals, the rows and part of the choice of heads
 * for a new expense. Cancelled expenses stay in the list, struck through, but are taken out before
 * anything is added up. Both dialogs hand EXPENSE_KEYS on for refreshing, so the list is not
 * patched by hand.
 */
import type { Expense } from '@mirvo/domain/api/accounts.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { distinctExpenseHeads } from '@mirvo/domain/expenseHeads.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { expenseHeadLabel } from '#topics/reports/expenses.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { AttachmentThumbs } from '#ui/AttachmentThumbs.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { withWholeNumbers } from '#ui/wholeNumbers.tsx';
import { cancelExpense, EXPENSE_KEYS, expensesQuery } from './api.ts';
import { modeLabel } from './entries.ts';
import { NewExpenseDialog } from './NewExpenseDialog.tsx';

/**
 * Serves the grand total and the sums per head alike, so the chips add up to the card beside them.
 */
const totalOf = (expenses: readonly Expense[]) => sumOf(expenses, ({ amount }) => amount);

/**
 * Expects cancelled expenses to be removed already, as it adds up and counts whatever it is given.
 * Of ₹100, ₹200 and a cancelled ₹300, the page passes on two, giving ₹300 and a count of 2, while
 * the list below shows all three.
 */
function ExpenseTotals({ expenses }: { expenses: readonly Expense[] }) {
  const t = useT();
  // Collects the distinct heads, sums each one and puts the largest first. Tea 50, Rent 900 and
  // Tea 70 give Rent 900, then Tea 120. Each head goes through the whole list again, which suits a
  // handful of heads.
  const byHead = [...new Set(expenses.map(({ category }) => category))]
    .map((head) => ({ head, sum: totalOf(expenses.filter(({ category }) => category === head)) }))
    .toSorted((a, b) => b.sum - a.sum);
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '260px 1fr' }, alignItems: 'center', gap: 2, mb: 2 }}>
      <StatCard
        tone="accent"
        label={t('money.exp.total')}
        value={formatRupees(totalOf(expenses))}
        sub={t('money.exp.count', { count: expenses.length })}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, minWidth: 0 }}>
        {byHead.map(({ head, sum }) => (
          <ToneChip
            key={head}
            size="medium"
            tone="accent"
            label={joinParts(expenseHeadLabel(head), formatRupees(sum))}
          />
        ))}
      </Box>
    </Box>
  );
}

/**
 * Without onCancel there is no button at all, which is how the page leaves it out for staff who
 * may not delete. On a cancelled expense the button is merely made invisible: it keeps its width
 * so that the amounts stay in line with the other rows, and a hidden element can be neither
 * clicked nor focused.
 */
function ExpenseRow({ expense, onCancel }: { expense: Expense; onCancel?: () => void }) {
  const t = useT();
  // The cancelled flag greys the row, strikes the amount through, adds the chip and hides the
  // button. The receipt is optional, and its single file is wrapped in a list for the thumbnails.
  const { cancelled, receiptFile } = expense;
  const amount = formatRupees(expense.amount);
  return (
    <Box
      sx={{
        display: 'flex',
        alignItems: 'center',
        color: cancelled ? 'text.secondary' : undefined,
        '& + &': { borderTop: 1, borderColor: 'divider' },
      }}
    >
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <ListRow
          title={expenseHeadLabel(expense.category)}
          sub={
            <>
              <div>{withWholeNumbers(joinParts(formatDate(expense.date), expense.number, expense.staffName))}</div>
              {expense.note}
            </>
          }
          chips={
            <>
              {cancelled && <ToneChip tone="error" label={t('money.exp.cancelled')} />}
              {receiptFile && <AttachmentThumbs files={[receiptFile]} />}
            </>
          }
          right={cancelled ? <s>{amount}</s> : amount}
          rightSub={modeLabel(expense.mode)}
        />
      </Box>
      {onCancel && (
        <Button
          color="error"
          size="small"
          onClick={onCancel}
          sx={{ mr: 1, visibility: cancelled ? 'hidden' : undefined }}
        >
          {t('common.cancel')}
        </Button>
      )}
    </Box>
  );
}

export function ExpensesPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The range decides which expenses are loaded, and through them which extra heads the new
  // expense dialog offers.
  const [range, setRange] = useDateRange(() => ({ from: todayIst(), to: todayIst() }));
  const [adding, setAdding] = useState(false);
  // The expense itself doubles as the open state: null means no dialog. The confirmation is
  // mounted only while one is set, so it starts afresh each time, unlike the dialog for adding,
  // which stays mounted.
  const [cancelling, setCancelling] = useState<Expense | null>(null);
  const list = useQuery(expensesQuery(range));
  // Empty until the shop has loaded or when it has no heads set; the dialog then shows its hint if
  // the list yields none either.
  const shopHeads = useCurrentShop().data?.settings.expenseHeads ?? [];
  // Heads found on the listed expenses are added to the shop's own, so one that is no longer in
  // the settings can still be picked while an expense in the range uses it. Cancelled expenses
  // count here too. The shop's heads are passed first.
  const heads = distinctExpenseHeads([...shopHeads, ...(list.data ?? []).map(({ category }) => category)]);

  return (
    <>
      <PageHeader
        title={t('money.exp.title')}
        subtitle={t('money.exp.subtitle')}
        actions={
          can('expenses', 'create') && (
            <AddButton label={t('money.exp.add')} variant="contained" onClick={() => setAdding(true)} />
          )
        }
      />
      <FilterBar>
        <DateRangeChips value={range} onChange={setRange} />
      </FilterBar>
      <Loaded query={list}>
        {(expenses) => (
          <>
            <ExpenseTotals expenses={expenses.filter(({ cancelled }) => !cancelled)} />
            <ListCard empty={t('money.exp.empty')}>
              {expenses.map((expense) => (
                <ExpenseRow
                  key={expense.id}
                  expense={expense}
                  onCancel={can('expenses', 'delete') ? () => setCancelling(expense) : undefined}
                />
              ))}
            </ListCard>
          </>
        )}
      </Loaded>
      <NewExpenseDialog open={adding} heads={heads} onClose={() => setAdding(false)} />
      {cancelling && (
        <ConfirmDialog
          danger
          requireReason
          title={t('money.exp.cancelTitle')}
          body={joinParts(
            expenseHeadLabel(cancelling.category),
            formatRupees(cancelling.amount),
            formatDate(cancelling.date),
          )}
          confirmLabel={t('money.exp.cancelConfirm')}
          onConfirm={(reason) => cancelExpense(cancelling.id, reason)}
          success={t('money.exp.cancelledToast')}
          refresh={EXPENSE_KEYS}
          onClose={() => setCancelling(null)}
        />
      )}
    </>
  );
}
