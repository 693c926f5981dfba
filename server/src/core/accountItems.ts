import type { LedgerEntry } from '@mirvo/domain/api/journals.ts';

/** One entry of an account and what has been set against it. A debt is above 0, and what pays debts is below. */
export interface AccountItem<Entry> {
  entry: Entry;
  amount: number;
  /** What nothing has been set against yet. */
  open: number;
  shares: Map<AccountItem<Entry>, number>;
}

const OPENING = 'OPENING';

/** All entries of such a type are one item: an opening balance, however often corrected, and what was set off in all. */
const RUNNING = [OPENING, 'SET_OFF'];

export const payBy = ({ dueDate, date }: { date: string; dueDate?: string | null }): string => dueDate ?? date;

function setShare<Entry>(debt: AccountItem<Entry>, payment: AccountItem<Entry>, share: number): void {
  const more = share - (debt.shares.get(payment) ?? 0);
  debt.open -= more;
  payment.open += more;
  debt.shares.set(payment, share);
  payment.shares.set(debt, share);
}

function pay<Entry>(debt: AccountItem<Entry>, payment: AccountItem<Entry>, atMost = Infinity): void {
  const more = Math.min(atMost, debt.open, -payment.open);
  if (more > 0) setShare(debt, payment, more + (debt.shares.get(payment) ?? 0));
}

/** What was set against more than is left of the item comes free again, the latest first. */
function resize<Entry>(item: AccountItem<Entry>, amount: number): void {
  const isDebt = item.amount > 0;
  let excess = Math.abs(item.amount - item.open) - Math.max(0, isDebt ? amount : -amount);
  for (const [other, share] of [...item.shares].toReversed()) {
    if (excess <= 0) break;
    const left = Math.max(0, share - excess);
    if (isDebt) setShare(item, other, left);
    else setShare(other, item, left);
    excess -= share - left;
  }
  item.open += amount - item.amount;
  item.amount = amount;
}

/**
 * The items of one account, worked out afresh in the order of booking. Money pays the debts that `meantFor` gives it to,
 * and then those that were open when it came, the first due first. There it stays until it is taken back or its debt is,
 * so a later bill never opens one that was paid, however soon it is due.
 */
export function accountItems<Entry extends LedgerEntry>(
  entries: readonly Entry[],
  meantFor: (payment: Entry, debt: Entry, paid: ReadonlyMap<AccountItem<Entry>, number>) => number,
): AccountItem<Entry>[] {
  const items = new Map<string, AccountItem<Entry>>();
  let open: AccountItem<Entry>[] = [];
  let change = 0;
  entries.forEach((entry, index) => {
    change += entry.amount;
    // An opening balance is corrected by taking it back and booking another.
    if (entry.type === OPENING && entries[index + 1]?.type === OPENING) return;
    const key = RUNNING.includes(entry.type) ? entry.type : (entry.reversalOf ?? entry.id);
    const item = items.get(key) ?? { entry, amount: 0, open: 0, shares: new Map() };
    items.set(key, item);
    if (entry.reversalOf === null) item.entry = entry;
    resize(item, item.amount + change);
    change = 0;

    const touched = [...new Set([...open, item, ...item.shares.keys()])];
    const owed = touched.filter((one) => one.open > 0);
    const debts = owed.toSorted((a, b) => payBy(a.entry).localeCompare(payBy(b.entry)));
    // A pair that was taken in an exchange pays for itself before those of the first bill.
    const meant = item.entry.type === 'RETURN_ADJUST' ? owed.toReversed() : debts;
    if (item.open < 0) for (const debt of meant) pay(debt, item, meantFor(item.entry, debt.entry, item.shares));
    for (const payment of touched) for (const debt of debts) pay(debt, payment);
    open = touched.filter((one) => one.open !== 0);
  });
  return [...items.values()];
}
