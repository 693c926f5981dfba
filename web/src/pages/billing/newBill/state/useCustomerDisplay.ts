/*
 * Sends the customer-facing display what it should show, through publishCustomerDisplay. Two
 * effects share the work and the done value decides between them: with a finished sale the first
 * sends its number, total and change, without one the second sends the open cart with its prices
 * and follows the pricing store.
 */
import { shownSize } from '@mirvo/domain/footwear.ts';
import { useEffect } from 'react';
import { joinParts } from '#ui/format.ts';
import { publishCustomerDisplay } from '../../display/displayChannel.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import type { CartStore } from './cartStore.ts';
import type { PricingStore } from './pricingStore.ts';

/** Keeps the screen that faces the customer in step: the growing bill, then the thanks and the change. */
export function useCustomerDisplay(shopName: string, store: CartStore, pricing: PricingStore, done: SaleDone | null) {
  useEffect(() => {
    if (!done) return;
    const { number, total, change } = done;
    publishCustomerDisplay({ shopName, lines: [], pairs: 0, discount: 0, total: 0, done: { number, total, change } });
  }, [shopName, done]);

  useEffect(() => {
    if (done) return;
    function publish() {
      const bill = pricing.bill();
      // Cart items and priced lines are matched by position; an item with no priced line shows 0.
      const lines = store.cart().items.map(({ v, qty }, index) => ({
        name: v.name,
        detail: joinParts(v.colour, shownSize(v.size)),
        qty,
        total: bill.lines[index]?.total ?? 0,
      }));
      const { pairs, discount, total } = bill.totals;
      publishCustomerDisplay({ shopName, lines, pairs, discount, total });
    }
    // The subscription reports only later changes, so the present bill goes out once by hand.
    publish();
    return pricing.summary.subscribe(publish);
  }, [shopName, store, pricing, done]);
}
