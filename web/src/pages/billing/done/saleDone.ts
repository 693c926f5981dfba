import type { Estimate, InvoiceView } from '@mirvo/domain/api/invoices.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { type OutboxEntry, standsAlone } from '#topics/offline/outboxEntry.ts';
import { joinParts } from '#ui/format.ts';

/** A bill or an estimate that has just been saved. */
export interface SaleDone {
  kind: 'BILL' | 'ESTIMATE';
  id: string;
  number: string;
  total: number;
  change: number;
  offline: boolean;
  customerId: string | null;
  phone: string | null;
  customerName: string | null;
  /** The server alone can say whether this bill is saved, and has not answered yet. */
  unanswered?: boolean;
  /** Of a bill: what was sold, and how it was paid. */
  contents?: { pairs: number; payments: { mode: string; amount: number }[] };
  /** The cashier may have another cart or payment in mind by now than the one that was saved. */
  earlier?: boolean;
  /** What an offline bill is printed from. */
  entry?: OutboxEntry;
  /** What an estimate is printed from. A bill saved online needs neither: the server supplies its print. */
  estimate?: Estimate;
}

export const doneTitle = ({ kind, unanswered }: SaleDone) =>
  t(unanswered ? 'billing.done.unanswered' : kind === 'BILL' ? 'billing.done.bill' : 'billing.done.estimate');

export const changeText = ({ change }: SaleDone) => change > 0 && `${t('billing.pay.change')}: ${formatRupees(change)}`;

/** All that has to be known of it, in a line. */
export const doneText = (done: SaleDone) =>
  joinParts(
    doneTitle(done),
    done.number,
    formatRupees(done.total),
    changeText(done),
    done.unanswered && t('billing.done.unansweredHelp'),
  );

/** A bill that an earlier attempt had booked. */
export function doneWithInvoice({ invoice, payments }: InvoiceView): SaleDone {
  const { id, number, total, pairs, changeReturned: change, customerId = null, customer } = invoice;
  const contact = { customerId, phone: customer?.phone ?? null, customerName: customer?.name ?? null };
  const contents = { pairs, payments };
  return { kind: 'BILL', id, number, total, change, offline: false, ...contact, contents, earlier: true };
}

/** A bill as it stands in the outbox, which the server may know already. */
export function doneWithEntry(entry: OutboxEntry, earlier: boolean): SaleDone {
  const { id, number, amount: total, status, print } = entry;
  const { customer, changeReturned, pairs = 0, payments = [] } = print?.doc ?? {};
  const offline = status !== 'BOOKED';
  const unanswered = offline && !standsAlone(entry);
  return {
    kind: 'BILL',
    id,
    number,
    total,
    change: changeReturned ?? 0,
    offline,
    customerId: null,
    phone: customer?.phone ?? null,
    customerName: customer?.name ?? null,
    unanswered,
    contents: { pairs, payments },
    earlier,
    ...(offline && { entry }),
  };
}
