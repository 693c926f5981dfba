/*
 * Fills each trading day with walk-in customers and adds a few set pieces: a cancelled bill, two
 * estimates and a request for approval. An entry at opening time draws the number of visitors and
 * notes each of them at an hour of their own. `serveCustomer` then sells from what is on the shelf
 * at that hour, so earlier sales and deliveries decide what a later visitor can buy.
 */
import { randomUUID } from 'node:crypto';
import { saleRequest } from '@mirvo/domain/api/sales.ts';
import { toIstTime } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { askForApproval } from '#approvals/askForApproval.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { sendMessage } from '#messaging/sendMessage.ts';
import { cancelInvoice } from '#sales/cancelInvoice.ts';
import { saveEstimate } from '#sales/estimates.ts';
import { onShelf, plentiful } from '../articles.ts';
import { sell } from '../bills.ts';
import { CLOSES, daysAgoBetween, MONTH, OPENS } from '../diary.ts';
import type { Sample } from '../sample.ts';

/**
 * Repeats are weights: cash and UPI each come up four times in nine, card once.
 */
const WAYS_TO_PAY = ['CASH', 'CASH', 'CASH', 'CASH', 'UPI', 'UPI', 'UPI', 'UPI', 'CARD'] as const;
/** The first few customers are known well enough for udhaar. */
export const TRUSTED = 6;

/** Someone walks in and asks for a pair or three, and buys those that are there. */
function serveCustomer(shop: ShopContext, { articles, customers, salesmen, pick, chance }: Sample): void {
  // An article stands in this list as often as its demand, so one with demand 3 is picked three
  // times as often as one with demand 1.
  const wanted = articles.flatMap((article) => Array.from({ length: article.demand }, () => article));
  // Half of the visitors ask for one pair, a third for two and a sixth for three. The set drops a
  // pair that was picked twice, so no bill has two lines for the same pair.
  const asked = new Set(Array.from({ length: pick([1, 1, 1, 2, 2, 3]) }, () => pick(pick(wanted).pairs)));
  const salesmanId = pick(salesmen).id;
  const lines = [...asked]
    .filter((pair) => onShelf(shop, pair) > 0)
    .map(({ variantId }) => ({ variantId, qty: 1, salesmanId }));
  if (lines.length === 0) return;

  const onUdhaar = chance(0.04);
  // Udhaar needs a name to owe it, so it goes only to the first `TRUSTED` customers. Of the other
  // bills three in ten carry a customer, and the rest have null and get no message.
  const customerId = onUdhaar ? pick(customers.slice(0, TRUSTED)).id : chance(0.3) ? pick(customers).id : null;
  const billDiscount = lines.length > 1 && chance(0.3) ? 20_00 : 0;
  const { invoice } = sell(shop, { customerId, lines, billDiscount }, onUdhaar ? 'UDHAAR' : pick(WAYS_TO_PAY));
  if (customerId && chance(0.2)) {
    const params = { number: invoice.number, amount: formatRupees(invoice.total) };
    sendMessage(shop, { template: 'BILL', customerId, params, refType: 'invoice', refId: invoice.id });
  }
}

export function planCounter(sample: Sample): void {
  const { on, article, customers, salesmen, pick, roll } = sample;
  for (const daysAgo of daysAgoBetween(MONTH, 0))
    on(daysAgo, OPENS, (shop) => {
      // A date without a time is read as midnight UTC, so the UTC weekday is right whatever time
      // zone the server is in.
      const isWeekend = [0, 6].includes(new Date(shop.today).getUTCDay());
      const visitors = (isWeekend ? 12 : 7) + pick([0, 1, 2, 3, 4]);
      for (let visitor = 0; visitor < visitors; visitor++)
        on(daysAgo, OPENS + roll() * (CLOSES - OPENS), (later) => serveCustomer(later, sample));
    });

  const oneOf = (shop: ShopContext, no: string) => ({ variantId: plentiful(shop, article(no)).variantId, qty: 1 });

  on(6, 13, (shop) => {
    const { invoice } = sell(shop, { lines: [oneOf(shop, 'NL-310')] }, 'CASH');
    cancelInvoice(shop, invoice.id, 'Wrong size was billed');
  });

  // Returns the saved cart along with its estimate id, so that it can be handed to `sell` as it
  // is. The first estimate below becomes a bill that way, the second stays an estimate.
  const estimate = (shop: ShopContext, articleNos: string[]) => {
    const cart = { customerId: pick(customers).id, lines: articleNos.map((no) => oneOf(shop, no)) };
    return { ...cart, estimateId: saveEstimate(shop, saleRequest.parse({ id: randomUUID(), ...cart })).id };
  };
  on(14, 12, (shop) => sell(shop, estimate(shop, ['DR-101', 'CM-610']), 'CARD'));
  on(2, 18, (shop) => estimate(shop, ['DR-101', 'NL-310', 'TT-510']));

  // The diary's clock stops at closing time: at half past ten in the evening this entry would
  // still be stamped 21:00.
  on(0, CLOSES, (shop) => {
    // A request lapses within minutes, so this one is made now, even after closing time.
    const asker = shop.at(shop.today, toIstTime(sample.now), pick(salesmen));
    const payload = { kind: 'DISCOUNT', amount: 300_00, pairs: 2 };
    askForApproval(asker, { kind: payload.kind, summary: `${formatRupees(payload.amount)} off two pairs`, payload });
  });
}
