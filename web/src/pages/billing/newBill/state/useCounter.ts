import { useState } from 'react';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { createCartStore } from './cartStore.ts';
import type { CounterDialog } from './counterDialog.ts';
import { isSettled } from './pricingStore.ts';
import { useCustomerDisplay } from './useCustomerDisplay.ts';
import { useEstimateConversion } from './useEstimateConversion.ts';
import { useHolds } from './useHolds.ts';
import { usePricing } from './usePricing.ts';
import { useSale } from './useSale.ts';
import { useScanning } from './useScanning.ts';
import { useTurns } from './useTurns.ts';

export type Counter = ReturnType<typeof useCounter>;

/**
 * Everything that the new-bill screen knows and can do. A scan does not run this again: the cart and its price are
 * stores, and each piece of the screen watches only what it shows.
 */
export function useCounter() {
  const [store] = useState(createCartStore);
  const [dialog, show] = useState<CounterDialog | null>(null);
  const online = useOfflineState((state) => state.online);
  const shop = useShopOrSnapshot();
  const { inTurn, unfinished } = useTurns();

  const pricing = usePricing(store, shop, online);
  const scanning = useScanning(store, inTurn, show);
  const sale = useSale(store, pricing, shop, show, inTurn);
  const holds = useHolds({ store, pricing, online, inTurn, startNewBill });
  useEstimateConversion(store, inTurn);
  useCustomerDisplay(shop?.name ?? '', store, pricing, sale.done);

  function startNewBill() {
    store.startNew();
    sale.reset();
    scanning.clearError();
  }

  function leaveDoneDialog() {
    store.startNext();
    sale.reset();
    scanning.clearError();
  }

  function pay() {
    // Money is taken only for a settled price: the server has had its say, and no scan is still on its way.
    if (!isSettled(pricing.state.getState()) || unfinished.getState() > 0 || sale.saving) return;
    sale.reset();
    if (store.cart().estimate) sale.saveEstimate();
    else show({ kind: 'pay' });
  }

  return {
    store,
    online,
    shop,
    dialog,
    show,
    pricing,
    scanning,
    holds,
    sale,
    unfinished,
    pay,
    leaveDoneDialog,
  };
}
