import type { CustomerLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { CustomerAccount, CustomerLedgerType } from '@mirvo/domain/journals.ts';
import { path } from '#platform/path.ts';
import type { StaffRights } from '#platform/rights.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';

const REPRINTABLE_LEDGER_TYPES: readonly CustomerLedgerType[] = ['RECEIPT', 'ADVANCE_IN', 'REFUND'];

/** Notes that only repeat what the entry's type says. */
const HIDDEN_LEDGER_NOTE_PATTERN = /^(Advance |Opening balance|cancel |return |Cancelled|udhaar already received)/;

export interface KhataRow extends CustomerLedgerEntry {
  /** Of the entry's own account, after it. */
  balance: number;
  /** The money voucher that wrote the entry, which can be printed again. */
  voucher: { id: string; cancelled: boolean } | null;
}

function isReprintableLedgerEntry({ type, refType }: CustomerLedgerEntry): boolean {
  return REPRINTABLE_LEDGER_TYPES.includes(type) && (refType === 'receipt' || refType === 'payment');
}

/** Takes the entries oldest first, and gives those of one account, or of all, newest first. */
export function khataRows(entries: readonly CustomerLedgerEntry[], account: CustomerAccount | ''): KhataRow[] {
  const cancelled = new Set(entries.filter(({ type }) => type === 'VOUCHER_CANCEL').map(({ refId }) => refId));
  const running = new Map<string, number>();
  function balanceAfter({ account: of, amount }: CustomerLedgerEntry): number {
    const balance = (running.get(of) ?? 0) + amount;
    running.set(of, balance);
    return balance;
  }
  return entries
    .map((entry) => ({
      ...entry,
      balance: balanceAfter(entry),
      voucher:
        entry.refId && isReprintableLedgerEntry(entry)
          ? { id: entry.refId, cancelled: cancelled.has(entry.refId) }
          : null,
    }))
    .filter((row) => !account || row.account === account)
    .toReversed();
}

/** The document's page, if the reader may open it. */
export function ledgerRefLink({ refType, refId }: CustomerLedgerEntry, can: StaffRights['can']): string | null {
  if (!refId) return null;
  if (refType === 'invoice') return path`/invoices/${refId}`;
  return refType === 'repair' && can('repair') ? path`/repair/${refId}` : null;
}

/** A credit note is taken back by entries of the same type as a bill. */
export const ledgerEvent = ({ type, refType }: CustomerLedgerEntry): string =>
  type === 'CANCEL_REVERSAL' && refType === 'creditNote' ? 'CN_CANCELLED' : type;

export function ledgerNarration({ noteCode, noteParams, note }: CustomerLedgerEntry): string {
  if (noteCode) return composeActivityText('customerLedger', noteCode, noteParams, note);
  return note && !HIDDEN_LEDGER_NOTE_PATTERN.test(note) ? note : '';
}

/** More udhaar, or less of the customer's own money. */
export function isAgainstCustomer({ account, amount }: CustomerLedgerEntry): boolean {
  return account === 'UDHAAR' ? amount > 0 : amount < 0;
}
