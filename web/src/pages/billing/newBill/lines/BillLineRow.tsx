/*
 * Draws one line of the bill and turns presses on it into changes of the cart store. What is shown
 * comes from two sources: the cart item, and the priced line, which may be absent. The handlers
 * reach the store through the item's key, and the store's answer comes back to the row as new
 * props.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { memo, type MouseEvent, useEffect, useRef } from 'react';
import { useT } from '#platform/messages.ts';
import type { Salesman } from '#topics/billing/salesmen.ts';
import type { BillCartItem } from '#topics/cart/cart.ts';
import { type BillPreviewLine, discountForLowSlab } from '#topics/cart/pricing.ts';
import type { CartStore } from '../state/cartStore.ts';
import type { PricingStore } from '../state/pricingStore.ts';
import { LineChips } from './LineChips.tsx';
import { LineItem } from './LineItem.tsx';
import { SlabHint } from './SlabHint.tsx';

/** What all the lines of a bill share. Each must keep its identity, or every scan draws every line again. */
export interface LineContext {
  store: CartStore;
  pricing: PricingStore;
  salesmen: Salesman[];
  family: FamilyMember[];
  seeCost: boolean;
  wide: boolean;
  onDiscount: () => void;
}

interface Props extends LineContext {
  item: BillCartItem;
  hex: string | null;
  /**
   * Undefined when there is no price for this line. The row then falls back to the variant's own
   * MRP and shows neither a discount nor a slab hint.
   */
  line: BillPreviewLine | undefined;
  selected: boolean;
  showOldest: boolean;
}

/** A finger leaves the button that it pressed marked as under it, even when that has scrolled away. */
function isUnderHand(row: Element | null): boolean {
  // Hover alone is not proof, so the middle of the button is tested: at x 300 and 32 wide, that is
  // x 316. If the point is off the screen or something else covers it, the element found is not in
  // this row and the answer is false.
  const button = row?.querySelector('button:hover')?.getBoundingClientRect();
  const seen = button && document.elementFromPoint(button.x + button.width / 2, button.y + button.height / 2);
  return !!seen && !!row?.contains(seen);
}

export const BillLineRow = memo(function BillLineRow(props: Props) {
  const { item, hex, line, selected, store, pricing, wide, onDiscount } = props;
  const t = useT();
  // Both kinds of discount are shown as one sum, so an offer alone is enough to turn the button's
  // label into an amount.
  const discount = line ? line.manualDiscount + line.offerDiscount : 0;

  const row = useRef<HTMLLIElement>(null);
  // A scan or a key also changes a line that was scrolled away. A button that is pressed stays under the hand.
  useEffect(() => {
    // A second scan of the same pair leaves the selection as it was and only raises the quantity,
    // which is why the effect depends on both.
    if (selected && !isUnderHand(row.current)) row.current?.scrollIntoView({ block: 'nearest' });
  }, [selected, item.qty]);

  // The row is not told its index, and lines above it may go. Each handler therefore names the
  // line by key and works with the index that it is given back.
  const onLine = (act: (index: number) => void) => store.onLine(item.key, act);

  // Buttons and their menus do their own job and leave the selection alone.
  function selectUnlessControl({ target }: MouseEvent) {
    // React passes clicks in a menu up to this line, though the menu is drawn elsewhere in the
    // page. The role is that of the menu's outer element, so a click beside the options is ignored
    // too.
    if (target instanceof Element && !target.closest('button, [role="presentation"]')) onLine(store.select);
  }

  // The quantity is read from the store at the press, not from the last drawing. From 2 it steps
  // down to 1; from 1 the line is removed, so no line is left with 0.
  const takeOneOff = () =>
    onLine((at) => ((store.cart().items[at]?.qty ?? 0) > 1 ? store.step(at, -1) : store.remove(at)));

  const openDiscount = () =>
    onLine((at) => {
      // onDiscount is not told which line it is for, so the line has to be selected first.
      store.select(at);
      onDiscount();
    });

  function takeIntoLowSlab(priced: BillPreviewLine) {
    onLine((at) => {
      // The callback prices this line with a discount that is being tried. The result then
      // replaces the line's discount mode and value in a single change.
      const discValue = discountForLowSlab(priced, (discount) => pricing.lineWithDiscount(at, discount));
      store.change(at, { discMode: 'AMT', discValue });
    });
  }

  return (
    <li ref={row} aria-current={selected} onClick={selectUnlessControl}>
      <div className="grid">
        <LineItem variant={item.v} hex={hex} line={line} showPrice={!wide} />
        {wide && <span className="mrp">{formatRupees(line?.mrp ?? item.v.mrp)}</span>}
        <div className="qty">
          <button className="icon less" aria-label={t('billing.line.less')} onClick={takeOneOff} />
          <output aria-label={t('billing.col.qty')}>{item.qty}</output>
          <button
            className="icon more"
            aria-label={t('billing.line.more')}
            onClick={() => onLine((at) => store.step(at, 1))}
          />
        </div>
        <button className={discount > 0 ? 'discount given' : 'discount'} onClick={openDiscount}>
          {discount > 0 ? `− ${formatRupees(discount, wide ? 2 : 0)}` : t('billing.line.discount')}
        </button>
        <strong className="amount">{formatRupees(line?.total)}</strong>
        <button
          className="icon remove"
          aria-label={t('billing.line.remove')}
          onClick={() => onLine((at) => store.remove(at))}
        />
        <LineChips {...props} onChange={(change) => onLine((at) => store.change(at, change))} />
      </div>
      {line && line.slabNudge > 0 && <SlabHint line={line} onApply={() => takeIntoLowSlab(line)} />}
    </li>
  );
});
