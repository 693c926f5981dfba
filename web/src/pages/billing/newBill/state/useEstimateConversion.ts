/*
 * Turns an estimate named in the address into the open cart. The effect hands the id to store.end,
 * whose job has the server convert the estimate, builds a cart from the answer under the shop's
 * pricing settings, clears the counter and loads that cart. The job answers true once the cart is
 * loaded, and false when a step fails or the open bill could not be held.
 */
import type { EstimateConversion } from '@mirvo/domain/api/invoices.ts';
import { type PricingSettings, pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { sessionStore } from '#platform/session.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { showToast } from '#platform/toast.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { type BillCart, type BillCartItem, discountOfSum, newCartItem, unitPriceOf } from '#topics/cart/cart.ts';
import { loadSaleVariant } from '#topics/cart/saleVariant.ts';
import { convertEstimate } from '../api.ts';
import type { CartStore } from './cartStore.ts';

async function cartFromEstimate(
  { estimate, cart, preview }: EstimateConversion,
  { secondsDiscountBp }: PricingSettings,
): Promise<Partial<BillCart>> {
  const staffId = sessionStore.getState().staff?.id ?? null;
  // The preview gives the article id that a cart line lacks, matched by position, so both lists
  // must keep the same order.
  const items = cart.lines.map(async (line, index): Promise<BillCartItem> => {
    const variant = await loadSaleVariant(preview.lines[index]?.articleId ?? '', line.variantId);
    const item = {
      ...newCartItem(variant, line.salesmanId ?? staffId),
      qty: line.qty,
      oldMrp: line.oldMrp ?? false,
      seconds: line.bucket === 'SECONDS',
      ofEstimate: true,
    };
    // The estimate's discount is for the whole line, so it is set against the whole line's sum: 2
    // pairs at 500 make a gross of 1000, and a discount of 100 is taken of that 1000. A line
    // without a price of its own gets it from the item, which is why the item is built first.
    const gross = line.qty * (line.unitPrice ?? unitPriceOf(item, secondsDiscountBp));
    return { ...item, ...discountOfSum(gross, line.discount ?? 0) };
  });
  return {
    items: await Promise.all(items),
    customer: estimate.customer ?? null,
    billDiscount: cart.billDiscount ?? 0,
    couponCode: cart.couponCode ?? '',
    notes: cart.notes ?? '',
    estimateId: estimate.id,
  };
}

/** Opened as `?estimate=<id>`, the screen takes that estimate as its cart. Another bill that was open goes on hold. */
export function useEstimateConversion(store: CartStore, holdCart: () => Promise<boolean>): void {
  const t = useT();
  const queryClient = useQueryClient();
  const [params, setParams] = useSearchParams();
  const estimateId = params.get('estimate');

  const convert = useEffectEvent(async (id: string) => {
    // Dropped from the address first, so that a reload does not convert again.
    setParams({}, { replace: true });
    try {
      const conversion = await convertEstimate(id);
      const shop = await queryClient.ensureQueryData(currentShopQuery);
      // Built before the open bill is touched, so that a pair that fails to load ends in the catch
      // with that bill still in place.
      const cart = await cartFromEstimate(conversion, pricingSettingsOf(shop));
      // A cart that came from this same estimate is replaced, not put on hold beside its own copy.
      const isOtherOpen = store.hasLines() && store.cart().estimateId !== id;
      if (!isOtherOpen) store.moveOn();
      else if (!(await holdCart())) return false;
      store.load(cart);
      const { number } = conversion.estimate;
      if (conversion.priceChanged) showToast(t('billing.estimate.loadedChanged', { number }), 'warning');
      else showToast(t('billing.estimate.loaded', { number }));
      return true;
    } catch (error) {
      showToast(billingErrorText(error), 'error');
      return false;
    }
  });

  const started = useRef<string | null>(null);
  useEffect(() => {
    // The ref keeps a second run with the same id from converting twice.
    if (estimateId && estimateId !== started.current) void store.end(() => convert(estimateId));
    // Once the address is cleared this becomes null, so the same estimate can be opened again
    // later.
    started.current = estimateId;
  }, [estimateId, store]);
}
