import { useEffect } from 'react';
import type { BillCartItem } from '#cart/cart.ts';
import type { BillPreview } from '#cart/pricing.ts';
import { joinParts } from '#ui/format.ts';
import { publishCustomerDisplay } from '../../display/displayChannel.ts';
import type { SaleDone } from '../../done/saleDone.ts';

/** The cashier's own line is drawn first. */
const AFTER_DRAW_MS = 50;

/** Keeps the screen that faces the customer in step: the growing bill, then the thanks and the change. */
export function useCustomerDisplay(shopName: string, items: BillCartItem[], bill: BillPreview, done: SaleDone | null) {
  useEffect(() => {
    if (!done) return;
    const { number, total, change } = done;
    publishCustomerDisplay({ shopName, lines: [], pairs: 0, discount: 0, total: 0, done: { number, total, change } });
  }, [shopName, done]);

  useEffect(() => {
    if (done) return;
    const lines = items.map(({ v, qty }, index) => ({
      name: v.name,
      detail: joinParts(v.colour, v.size === 'FREE' ? '' : v.size),
      qty,
      total: bill.lines[index]?.total ?? 0,
    }));
    const { pairs, discount, total } = bill.totals;
    const timer = setTimeout(() => publishCustomerDisplay({ shopName, lines, pairs, discount, total }), AFTER_DRAW_MS);
    return () => clearTimeout(timer);
  }, [shopName, items, bill, done]);
}
