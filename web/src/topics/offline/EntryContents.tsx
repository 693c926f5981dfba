/*
 * Lists the customer, bill number, pairs and payments of a queued entry as plain lines, taking
 * them from its exchange, its printed document or both, and leaving out what is absent.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { tOr, useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { joinParts } from '#ui/format.ts';
import type { OutboxEntry } from './outboxEntry.ts';

/** All that it takes to enter again by hand what the server will not have. */
export function EntryContents({ entry: { print, exchange } }: { entry: OutboxEntry }) {
  const t = useT();
  // The exchange wins if both are there; the empty object lets an entry with neither render
  // nothing instead of failing.
  const { customer, payments = [] } = exchange ?? print?.doc ?? {};
  // Returned pairs come first, each marked with its direction, so that one loop can show both
  // lists.
  const swapped = [
    ...(exchange?.back ?? []).map((pair) => ({ ...pair, way: t('exchange.step.return') })),
    ...(exchange?.taken ?? []).map((pair) => ({ ...pair, way: t('exchange.step.take') })),
  ];
  return (
    <>
      {customer && <div>{joinParts(customer.name, customer.phone)}</div>}
      {exchange?.billNumber && <div>{t('exchange.bill', { number: exchange.billNumber })}</div>}
      {swapped.map(({ way, name: articleName, qty, ...pair }, index) => (
        <div key={index}>
          {way}: {describePair({ ...pair, articleName })} × {qty}
        </div>
      ))}
      {print?.doc.lines.map(({ name: articleName, qty, total, ...pair }, index) => (
        <div key={index}>
          {describePair({ ...pair, articleName })} × {qty} = {formatRupees(total)}
        </div>
      ))}
      {payments.map(({ mode, amount, txnRef }, index) => (
        <div key={index}>{joinParts(tOr(`billing.tender.${mode}`, mode), txnRef, formatRupees(amount))}</div>
      ))}
    </>
  );
}
