import { useState } from 'react';
import { useStore } from 'zustand';
import { useShopOrSnapshot } from '#billing/useShopOrSnapshot.ts';
import { useOfflineState } from '#offline/offlineState.ts';
import { createCartStore } from './cartStore.ts';
import type { CounterDialog } from './counterDialog.ts';
import { useCustomerDisplay } from './useCustomerDisplay.ts';
import { useEstimateConversion } from './useEstimateConversion.ts';
import { useHolds } from './useHolds.ts';
import { usePricing } from './usePricing.ts';
import { useSale } from './useSale.ts';
import { useScanning } from './useScanning.ts';
import { useTurns } from './useTurns.ts';

export type Counter = ReturnType<typeof useCounter>;

/** Everything that the new-bill screen knows and can do. */
export function useCounter() {
  const [store] = useState(createCartStore);
  const { cart, selected } = useStore(store.state);
  const [dialog, show] = useState<CounterDialog | null>(null);
  const online = useOfflineState((state) => state.online);
  const shop = useShopOrSnapshot();
  const { inTurn, unfinished } = useTurns();

  const pricing = usePricing(cart, shop, online);
  const scanning = useScanning(store, inTurn, show);
  const sale = useSale(store, pricing, shop, show);
  const holds = useHolds({ store, pricing, online, inTurn, startNewBill });
  useEstimateConversion(store, inTurn);
  useCustomerDisplay(shop?.name ?? '', cart.items, pricing.bill, sale.done);

  function startNewBill() {
    store.startNew();
    sale.reset();
    scanning.clearError();
  }

  // Money is taken only for a settled price: the server has had its say, and no scan is still on its way.
  const priced = cart.items.length > 0 && !pricing.pending && !pricing.error && !sale.saving;

  function pay() {
    if (!priced || unfinished.getState() > 0) return;
    sale.reset();
    if (cart.estimate) sale.saveEstimate();
    else show({ kind: 'pay' });
  }

  return {
    store,
    cart,
    selected,
    online,
    shop,
    dialog,
    show,
    pricing,
    scanning,
    holds,
    sale,
    priced,
    unfinished,
    pay,
    startNewBill,
  };
}
