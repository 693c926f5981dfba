/*
 * Pays karigars and reads their accounts back. A payment is written in three places under one
 * reference: its own record, the day book and the supplier ledger, and a cancellation uses that
 * same reference to reverse the last two before marking the record. In the ledger, earnings are
 * positive and payments negative, so a running sum is what the shop still owes the worker. The
 * statement puts those entries for a period beside the work done in it.
 */
import type { SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { KarigarPayment, KarigarStatement } from '@mirvo/domain/api/production/karigars.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { KarigarLedgerType } from '@mirvo/domain/production.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, reversePayments, totalOf } from '#core/dayBook.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { supplierStatement } from '#suppliers/account.ts';
import { getKarigar, workDone } from './karigars.ts';
import { karigarPayments } from './records.ts';

/**
 * Joins the three parts of this code: payments are posted under it, reversed by it and recognised
 * by it in a statement, so entries already posted depend on its text.
 */
const PAYMENT = 'karigar_payment';

export function payKarigar(shop: ShopContext, karigarId: string, request: KarigarPayment): { number: string } {
  const { id, kind, payments, date = shop.today, note } = request;
  const karigar = getKarigar(shop, karigarId);
  const amount = totalOf(payments);
  const { number } = takeNumber(shop, 'KP', { date });
  karigarPayments.insert(shop, { id, number, karigarId, kind, amount, cancelled: false });

  const source = { refType: PAYMENT, refId: id, refNo: number, date, note };
  const category = karigar.kind === 'JOBWORKER' ? 'JOB_WORK' : 'WAGES';
  bookPayments(shop, source, { direction: 'OUT', category, payments, partyName: karigar.name });
  // Negative because it lowers what is owed: paying 500 posts -500. The type is the payment's own
  // kind, which accountFigures sorts by.
  supplierLedger.post(shop, source, { partyId: karigarId, account: 'MONEY', type: kind, amount: -amount });
  audit(
    shop,
    'SUPPLIER_PAYMENT',
    { number, supplier: karigar.name, amount },
    { action: `KARIGAR_${kind}`, entity: 'karigar', entityId: karigarId },
  );
  shop.emit('karigar.changed');
  return { number };
}

export function cancelKarigarPayment(shop: ShopContext, id: string, reason: string): void {
  const { number, karigarId, kind, amount, cancelled } = karigarPayments.get(shop, id);
  // A second cancellation would reverse the same money twice.
  if (cancelled) throw refusal('ALREADY_CANCELLED');
  const source = { refType: PAYMENT, refId: id, refNo: number, note: reason };
  reversePayments(shop, source);
  // The suffix must give the names that accountFigures nets, such as ADVANCE and ADVANCE_CANCEL,
  // or a cancelled advance would still be counted.
  supplierLedger.reverse(shop, source, `${kind}_CANCEL`);
  karigarPayments.update(shop, id, { cancelled: true });
  audit(
    shop,
    'KARIGAR_PAYMENT_CANCEL',
    { number, karigar: getKarigar(shop, karigarId).name, amount, reason },
    { entityId: karigarId },
  );
  shop.emit('karigar.changed');
}

/** What some lines of a worker's account come to, each figure net of its cancellations. */
export function accountFigures(entries: readonly SupplierLedgerEntry[]) {
  const sum = (...types: KarigarLedgerType[]) =>
    totalOf(entries.filter((entry) => types.some((type) => type === entry.type)));
  // Amounts keep their ledger sign in the sums, so the three that lower the balance are negated to
  // read as plain figures: payments of -500 and a reversal of 200 give paid 300.
  return {
    wages: sum('WAGES', 'WAGES_CANCEL'),
    jobCharges: sum('JOB_CHARGES'),
    advances: -sum('ADVANCE', 'ADVANCE_CANCEL'),
    paid: -sum('PAYMENT', 'PAYMENT_CANCEL'),
    recovered: -sum('JOB_LOSS'),
  };
}

export function karigarStatement(shop: ShopContext, id: string, { from, to }: DateRange): KarigarStatement {
  const karigar = getKarigar(shop, id);
  const account = supplierStatement(shop, id);
  // Taken from the whole account, not just the period, so that a line shows as cancelled even when
  // its reversal is dated after the period's end.
  const reversed = new Set(account.map((entry) => entry.reversalOf));
  // An OPENING entry is brought forward whatever its date, and so is not listed among the period's
  // entries.
  const isEarlier = (entry: SupplierLedgerEntry) => entry.date < from || entry.type === 'OPENING';
  const opening = totalOf(account.filter(isEarlier));
  const inPeriod = account.filter((entry) => !isEarlier(entry) && entry.date <= to);

  let balance = opening;
  // The callback changes balance as it goes, so the entries must stay in account order and closing
  // may be read only afterwards: opening 1000 with +300 and -500 shows 1300, then 800, and closes
  // at 800. Only an original payment line gets a paymentId; its reversal gets null.
  const entries = inPeriod.map((entry) => ({
    ...pick(entry, ['id', 'date', 'type', 'refNo', 'amount', 'note', 'noteCode', 'noteParams']),
    balance: (balance += entry.amount),
    paymentId: entry.refType === PAYMENT && entry.reversalOf === null ? entry.refId : null,
    cancelled: reversed.has(entry.id),
  }));

  // The rest, advances, paid and recovered, goes into the statement under those names.
  const { wages, jobCharges, ...deductions } = accountFigures(inPeriod);
  const work = workDone(shop, { from, to }, id).map((row) =>
    pick(row, ['date', 'stage', 'orderNo', 'pairs', 'amount']),
  );
  const byStage = [...Map.groupBy(work, (row) => row.stage)].map(([stage, rows]) => ({
    stage,
    pairs: sumOf(rows, (row) => row.pairs),
    amount: totalOf(rows),
  }));
  return {
    karigar,
    from,
    to,
    opening,
    earned: wages + jobCharges,
    pairs: sumOf(work, (row) => row.pairs),
    ...deductions,
    closing: balance,
    byStage,
    work,
    entries,
  };
}
