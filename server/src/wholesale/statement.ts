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
import { standing } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { udhaarLines } from '#customers/udhaar.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { duesOf } from './dues.ts';
import type { Party } from './parties.ts';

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
  if (period.to < period.from) throw refusal('DATE_RANGE_INVALID');
  const known = entries.filter(({ date }) => date <= period.to);
  const isOpening = (entry: Entry) => entry.date < period.from || isBroughtIn(entry);
  const opening = sumOf(known.filter(isOpening), change);
  let balance = opening;
  const rows = known
    .filter((entry) => !isOpening(entry))
    .sort((a, b) => a.date.localeCompare(b.date) || a.createdAt.localeCompare(b.createdAt))
    .map((entry) => {
      const { createdAt: _createdAt, ...row } = entry;
      return { ...row, balance: (balance += change(entry)) };
    });
  return { ...period, opening, rows, closing: balance };
}

type Entry = Omit<PartyStatementEntry, 'balance'> & Dated;

const KINDS: Partial<Record<CustomerLedgerLine['type'], StatementKind>> = {
  OPENING: 'OPENING',
  SALE_CREDIT: 'BILL',
  RECEIPT: 'RECEIPT',
  RETURN_ADJUST: 'CREDIT_NOTE',
  CANCEL_REVERSAL: 'BILL_CANCELLED',
  VOUCHER_CANCEL: 'RECEIPT_CANCELLED',
  SET_OFF: 'RECEIPT_CANCELLED',
  KEPT: 'KEPT',
  CANCEL_UDHAAR_PAID: 'KEPT',
  BOUNCE_CHARGE: 'BOUNCE_CHARGE',
};

function kindOf({ type, refType, noteCode, amount }: CustomerLedgerLine): StatementKind {
  if (type === 'SET_OFF' && amount < 0) return 'SET_OFF';
  if (type === 'VOUCHER_CANCEL' && noteCode === 'CHEQUE_RECEIPT') return 'CHEQUE_BOUNCE';
  if (refType === 'creditNote' && amount > 0) return 'CREDIT_NOTE_CANCELLED';
  return KINDS[type] ?? 'OTHER';
}

function ledgerEntry(line: CustomerLedgerLine): Entry {
  const { id, date, createdAt, refNo, note, noteCode, noteParams, amount } = line;
  const sides = { debit: Math.max(0, amount), credit: Math.max(0, -amount) };
  return { id, date, createdAt, refNo, note, noteCode, noteParams, kind: kindOf(line), ...sides };
}

/** The ledger knows only what a bill left on credit, but a party looks for the whole bill and what it paid on it. */
function billEntries(invoice: StoredInvoice): Entry[] {
  const { id, date, createdAt, number, total, cancelledAt } = invoice;
  const paid = total - invoice.udhaarAmount;
  const named = { refNo: number, note: null, noteCode: null, noteParams: null };
  const billed: Entry = { ...named, id, date, createdAt, kind: 'BILL', debit: total, credit: paid };
  if (!cancelledAt) return [billed];
  const cancelled = { id: `${id}:cancel`, date: toIstDate(cancelledAt), createdAt: cancelledAt };
  return [
    billed,
    { ...named, ...cancelled, note: invoice.cancelReason, kind: 'BILL_CANCELLED', debit: paid, credit: total },
  ];
}

function entriesOf(shop: ShopContext, customerId: string): Entry[] {
  const bills = invoices.list(shop, { where: { customerId, kind: 'WHOLESALE' } });
  const billIds = new Set<string | null>(bills.map((bill) => bill.id));
  const lines = udhaarLines(shop, customerId);
  const onBills = new Set(
    lines.flatMap(({ id, type, refId }) => (type === 'SALE_CREDIT' && billIds.has(refId) ? id : [])),
  );
  // An opening balance that was corrected never was the party's, so only the one that stands is shown.
  const openings = standing(lines).filter((line) => line.type === 'OPENING');
  const others = lines.filter(
    ({ id, type, reversalOf }) => type !== 'OPENING' && !onBills.has(id) && !onBills.has(reversalOf ?? ''),
  );
  return [...openings.map(ledgerEntry), ...bills.flatMap(billEntries), ...others.map(ledgerEntry)];
}

type Amounts = Pick<Entry, 'kind' | 'debit' | 'credit'>;

const ABOUT_MONEY: readonly StatementKind[] = ['RECEIPT', 'CHEQUE_BOUNCE', 'RECEIPT_CANCELLED', 'KEPT', 'SET_OFF'];

function billedIn({ kind, debit, credit }: Amounts): number {
  if (kind === 'BILL') return debit;
  return kind === 'BILL_CANCELLED' ? -credit : 0;
}

function receivedIn({ kind, debit, credit }: Amounts): number {
  if (kind === 'BILL') return credit;
  if (kind === 'BILL_CANCELLED') return -debit;
  return ABOUT_MONEY.includes(kind) ? credit - debit : 0;
}

/** What a party paid in a period, less what bounced or was given back. */
export function receivedFrom(shop: ShopContext, partyId: string, { from, to }: Period): number {
  return sumOf(entriesOf(shop, partyId), (entry) => (entry.date >= from && entry.date <= to ? receivedIn(entry) : 0));
}

export function partyStatement(shop: ShopContext, party: Party, period: Period): PartyStatement {
  const account = runningBalance(
    entriesOf(shop, party.id),
    period,
    (entry) => entry.debit - entry.credit,
    (entry) => entry.kind === 'OPENING',
  );
  const { rows } = account;
  const { bills, ageing } = duesOf(shop, party.id);
  const { ADVANCE, CREDIT_NOTE } = customerLedger.balances(shop, party.id);
  return {
    ...account,
    kept: ADVANCE + CREDIT_NOTE,
    party: pick(party, ['name', 'address', 'city', 'phone', 'gstin', 'stateCode', 'creditLimit', 'creditDays']),
    totals: {
      debit: sumOf(rows, (row) => row.debit),
      credit: sumOf(rows, (row) => row.credit),
      billed: sumOf(rows, billedIn),
      received: sumOf(rows, receivedIn),
    },
    ageing,
    openBills: bills,
    shop: shop.profile,
    language: shop.settings.invoiceLanguage,
  };
}
