/*
 * Tells a party's account as a statement: an opening figure, dated rows with a running balance,
 * and a closing figure. Ledger lines are first joined with the bills and credit notes they belong
 * to, so that a document shows its full total even if part of it was settled at once. The
 * resulting entries then go through a general routine that sorts them and carries the balance
 * forward. Money received is counted separately from the day book, limited to papers that the
 * account mentions.
 */
import type { CustomerLedgerLine } from '@mirvo/domain/api/journals.ts';
import type {
  PartyStatement,
  PartyStatementEntry,
  Period,
  StatementKind,
} from '@mirvo/domain/api/wholesale/parties.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pick } from '#core/answers.ts';
import { dayBook, netOf, totalOf } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { runningAccount } from '#customers/udhaar.ts';
import { aboutReturn } from '#exchange/creditBalance.ts';
import { creditNotes, type StoredCreditNote } from '#exchange/records.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { duesOf } from './dues.ts';
import type { Party } from './parties.ts';

/**
 * Both fields are compared as text, so they need a form in which text order is time order.
 * createdAt decides between entries of the same day.
 */
interface Dated {
  date: string;
  createdAt: string;
}

/** The entries of a period in order, each with the balance after it. What was brought in belongs to the opening figure. */
export function runningBalance<Entry extends Dated>(
  entries: Entry[],
  period: Period,
  change: (entry: Entry) => number,
  isBroughtIn: (entry: Entry) => boolean = () => false,
) {
  // A period of a single day, with both ends equal, is allowed.
  if (period.to < period.from) throw refusal('DATE_RANGE_INVALID');
  const known = entries.filter(({ date }) => date <= period.to);
  // A brought-in entry counts towards the opening figure even if it is dated inside the period,
  // and then has no row of its own.
  const isOpening = (entry: Entry) => entry.date < period.from || isBroughtIn(entry);
  const opening = sumOf(known.filter(isOpening), change);
  let balance = opening;
  // Sorting must come before the map, which adds to the balance as it goes. From an opening of
  // 500, a bill of 300 and a receipt of 200 give balances of 800 and 600. filter has made a new
  // array, so the caller's order is untouched.
  const rows = known
    .filter((entry) => !isOpening(entry))
    .sort((a, b) => a.date.localeCompare(b.date) || a.createdAt.localeCompare(b.createdAt))
    .map((entry) => {
      const { createdAt: _createdAt, ...row } = entry;
      return { ...row, balance: (balance += change(entry)) };
    });
  // With no rows in the period, closing equals opening.
  return { ...period, opening, rows, closing: balance };
}

/**
 * createdAt is needed for sorting and refId for matching papers; both are taken off before the
 * statement goes out.
 */
type Entry = Omit<PartyStatementEntry, 'balance'> & Dated & Pick<CustomerLedgerLine, 'refId'>;

/**
 * Several ledger types share a kind, so the lines that one bill caused on a day fall under one key
 * and are added together. A type without an entry becomes OTHER.
 */
const KINDS: Partial<Record<CustomerLedgerLine['type'], StatementKind>> = {
  OPENING: 'OPENING',
  SALE_CREDIT: 'BILL',
  ADVANCE_USED: 'BILL',
  CN_USED: 'BILL',
  CN_ISSUED: 'CREDIT_NOTE',
  RETURN_ADJUST: 'CREDIT_NOTE',
  RECEIPT: 'RECEIPT',
  ADVANCE_IN: 'RECEIPT',
  ORDER_ADVANCE: 'RECEIPT',
  REFUND: 'REFUND',
  CANCEL_REVERSAL: 'BILL_CANCELLED',
  VOUCHER_CANCEL: 'RECEIPT_CANCELLED',
  BOUNCE_CHARGE: 'BOUNCE_CHARGE',
};

/**
 * The two exceptions are tested before the table, which would call them a cancelled receipt and a
 * cancelled bill.
 */
export function kindOf({ type, refType, noteCode }: CustomerLedgerLine): StatementKind {
  if (type === 'VOUCHER_CANCEL' && noteCode === 'CHEQUE_RECEIPT') return 'CHEQUE_BOUNCE';
  if (type === 'CANCEL_REVERSAL' && refType === 'creditNote') return 'CREDIT_NOTE_CANCELLED';
  return KINDS[type] ?? 'OTHER';
}

/** What changed the balance by so much. A document shows its whole total, and on the other side what settled it at once. */
const sidesOf = (change: number, total = Math.abs(change)) => ({
  debit: total + Math.min(0, change),
  credit: total - Math.max(0, change),
});

/**
 * Carries the total in place of debit and credit, which can be worked out only once the ledger's
 * change is known.
 */
type PaperEvent = Omit<Entry, 'debit' | 'credit'> & { total: number };

/** A bill or credit note and its cancellation, which the account knows only as far as they were not settled at once. */
function eventsOf(
  [made, cancelled]: [StatementKind, StatementKind],
  { id, number: refNo, date, createdAt, total, cancelledAt, cancelReason }: StoredInvoice | StoredCreditNote,
  about?: Pick<Entry, 'noteCode' | 'noteParams'>,
): PaperEvent[] {
  const event = { refId: id, refNo, total, note: null, noteCode: null, noteParams: null };
  const first = { ...event, ...about, id, kind: made, date, createdAt };
  if (!cancelledAt) return [first];
  // The day is taken in Indian time, as it has to equal the ledger line's date for the keys to
  // match.
  const when = { date: toIstDate(cancelledAt), createdAt: cancelledAt };
  // The suffix keeps the two events' ids apart, while refId still points to the same document.
  return [first, { ...event, ...when, id: `${id}:cancel`, kind: cancelled, note: cancelReason }];
}

const keyOf = ({ kind, refId, date }: Pick<Entry, 'kind' | 'refId' | 'date'>) => `${kind} ${refId} ${date}`;

/** The account that the dues are read from, told by what happened. */
function entriesOf(shop: ShopContext, customerId: string): Entry[] {
  const lines = runningAccount(shop, customerId).map((line) => ({ ...line, kind: kindOf(line) }));
  const ofParty = { where: { customerId } };
  const events = [
    ...invoices.list(shop, ofParty).flatMap((bill) => eventsOf(['BILL', 'BILL_CANCELLED'], bill)),
    ...creditNotes
      .list(shop, ofParty)
      .flatMap((note) => eventsOf(['CREDIT_NOTE', 'CREDIT_NOTE_CANCELLED'], note, aboutReturn(note))),
  ];
  const changes = Map.groupBy(lines, keyOf);
  const known = new Set(events.map(keyOf));
  // A bill of 1000 that added 400 to the account shows debit 1000 and credit 600; one settled in
  // full shows 1000 on both sides. Ledger lines that match no document follow as entries of their
  // own, with their amount on one side only.
  return [
    ...events.map(({ total, ...event }) => ({ ...event, ...sidesOf(totalOf(changes.get(keyOf(event)) ?? []), total) })),
    ...lines
      .filter((line) => !known.has(keyOf(line)))
      .map(({ amount, ...line }) => ({
        ...pick(line, ['id', 'kind', 'date', 'createdAt', 'refId', 'refNo', 'note', 'noteCode', 'noteParams']),
        ...sidesOf(amount),
      })),
  ];
}

/** What a party paid in a period for what its account tells of, less what bounced or was given back. */
export function receivedFrom(
  shop: ShopContext,
  customerId: string,
  { from, to }: Period,
  entries = entriesOf(shop, customerId),
): number {
  // Money for papers that the account does not mention is left out. The entries must cover the
  // whole account, not just the period, or payments for older papers would be missed.
  const papers = new Set(entries.map((entry) => entry.refId));
  const money = dayBook.list(shop, { where: { customerId, date: { from, to } } });
  return netOf(money.filter(({ refId }) => papers.has(refId)));
}

export function partyStatement(shop: ShopContext, party: Party, period: Period): PartyStatement {
  const entries = entriesOf(shop, party.id);
  // Debit less credit makes a positive balance what the party owes.
  const account = runningBalance(
    entries,
    period,
    (entry) => entry.debit - entry.credit,
    (entry) => entry.kind === 'OPENING',
  );
  const rows = account.rows.map(({ refId: _refId, ...row }) => row);
  const ofKind = (kind: StatementKind) => rows.filter((row) => row.kind === kind);
  // Dues are taken as of the last day of the period, to go with the closing figure.
  const { bills, ageing } = duesOf(shop, party.id, period.to);
  // The rows come after the spread so that those without refId replace the account's own. A bill
  // of 1000 cancelled within the period adds nothing to billed, since its cancellation is credited
  // with the full 1000.
  return {
    ...account,
    rows,
    party: pick(party, ['name', 'address', 'city', 'phone', 'gstin', 'stateCode', 'creditLimit', 'creditDays']),
    totals: {
      debit: sumOf(rows, (row) => row.debit),
      credit: sumOf(rows, (row) => row.credit),
      billed: sumOf(ofKind('BILL'), (row) => row.debit) - sumOf(ofKind('BILL_CANCELLED'), (row) => row.credit),
      received: receivedFrom(shop, party.id, period, entries),
    },
    ageing,
    openBills: bills,
    shop: shop.profile,
    language: shop.settings.invoiceLanguage,
  };
}
