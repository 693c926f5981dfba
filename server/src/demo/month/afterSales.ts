/*
 * Brings sold pairs back to the shop, either as returns and exchanges or as claims for a defect.
 * Both go through `comesBack`, which notes a sale and, once that has run, notes the visit that
 * refers to its bill. The sale has to come first because the later requests need the ids of the
 * invoice and its line. Stock is looked up when an entry runs, so it is the stock of that day.
 */
import { randomUUID } from 'node:crypto';
import { newClaimRequest, resolveClaimRequest, sendClaimsRequest } from '@mirvo/domain/api/claims.ts';
import { commitExchangeRequest } from '@mirvo/domain/api/exchange.ts';
import { resolveClaim } from '#claims/customerSide.ts';
import { sendClaims } from '#claims/supplierSide.ts';
import { takeClaim } from '#claims/takeClaim.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { postExchange } from '#exchange/postExchange.ts';
import { previewExchange } from '#exchange/quoteExchange.ts';
import { plentiful } from '../articles.ts';
import { SAMPLE_SERIES, sell } from '../bills.ts';
import { made } from '../dice.ts';
import { paidBy } from '../people.ts';
import type { Sample } from '../sample.ts';

/** `inPlace` is the article that the customer takes instead. */
const RETURNS = [
  { daysAgo: 19, articleNo: 'NL-302', reason: 'SIZE', inPlace: 'NL-302' },
  { daysAgo: 10, articleNo: 'RM-410', reason: 'COLOUR', inPlace: 'DR-130' },
  { daysAgo: 4, articleNo: 'ZP-210', reason: 'CHANGED_MIND' },
  { daysAgo: 0, articleNo: 'TT-510', reason: 'SIZE', inPlace: 'TT-510' },
];

/**
 * With the 16 days added below, these pairs are sold 28, 21 and 17 days ago, all within the
 * trading month. A larger sum than `MONTH` would put a sale before the shop opens.
 */
const CLAIMS = [
  { daysAgo: 12, articleNo: 'ZP-202', defectType: 'SOLE_DETACH', replaced: true, sent: true },
  { daysAgo: 5, articleNo: 'NL-310', defectType: 'STRAP_BROKEN', replaced: true },
  { daysAgo: 1, articleNo: 'DR-102', defectType: 'STITCHING' },
];

export function planAfterSales({ on, article, customers, salesmen, pick }: Sample): void {
  const pairOf = (shop: ShopContext, no: string) => ({ variantId: plentiful(shop, article(no)).variantId, qty: 1 });

  /** A pair is bought, and brought back `after` days later. */
  function comesBack(
    no: string,
    daysAgo: number,
    after: number,
    work: (shop: ShopContext, bill: ReturnType<typeof sell>) => void,
  ) {
    // The return is noted from inside the sale, where the bill is at hand. The diary looks for its
    // earliest entry again after each one, so it still finds this. `after` must be above zero, or
    // the return would be dated no later than the sale.
    on(daysAgo + after, 17, (shop) => {
      const lines = [{ ...pairOf(shop, no), salesmanId: pick(salesmen).id }];
      const bill = sell(shop, { customerId: pick(customers).id, lines }, 'CASH');
      on(daysAgo, 13, (later) => work(later, bill));
    });
  }

  for (const { daysAgo, articleNo, reason, inPlace } of RETURNS)
    comesBack(articleNo, daysAgo, 2, (shop, { invoice, lines }) => {
      const request = commitExchangeRequest.parse({
        id: randomUUID(),
        newInvoiceId: randomUUID(),
        invoiceId: invoice.id,
        returns: [{ invoiceLineId: made(lines[0]).id, qty: 1, condition: 'RESALEABLE', reason }],
        newLines: inPlace ? [pairOf(shop, inPlace)] : [],
        settle: 'CREDIT',
      });
      // What the customer owes depends on the prices of both pairs, so the exchange is quoted
      // first and the payment is made to match. If nothing is owed, no payment goes along.
      const { toPay } = previewExchange(shop, request).settlement;
      postExchange(shop, { ...request, payments: toPay > 0 ? paidBy('UPI', toPay) : [] }, SAMPLE_SERIES);
    });

  for (const { daysAgo, articleNo, defectType, replaced, sent } of CLAIMS)
    comesBack(articleNo, daysAgo, 16, (shop, { invoice, lines }) => {
      const pair = {
        invoiceId: invoice.id,
        invoiceLineId: made(lines[0]).id,
        supplierId: article(articleNo).supplierId,
      };
      const { id } = takeClaim(shop, newClaimRequest.parse({ id: randomUUID(), ...pair, defectType }));
      const replacement = { resolution: 'REPLACE', replacementVariantId: pairOf(shop, articleNo).variantId };
      // Both steps need the id that `takeClaim` gives. A claim with neither flag is only taken.
      if (replaced) resolveClaim(shop, id, resolveClaimRequest.parse(replacement));
      if (sent) sendClaims(shop, sendClaimsRequest.parse({ claimIds: [id], courier: 'Parcel service', lrNo: '40517' }));
    });
}
