import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { mayHideFields } from '#ui/unreadFields.ts';
import { createCartStore } from './cartStore.ts';
import { createDialogs } from './counterDialog.ts';
import { isSettled } from './pricingStore.ts';
import { useCustomerDisplay } from './useCustomerDisplay.ts';
import { useEstimateConversion } from './useEstimateConversion.ts';
import { useHolds } from './useHolds.ts';
import { usePricing } from './usePricing.ts';
import { useSale } from './useSale.ts';
import { useScanning } from './useScanning.ts';

export type Counter = ReturnType<typeof useCounter>;

/**
 * Everything that the new-bill screen knows and can do. A scan does not run this again: the cart and its price are
 * stores, and each piece of the screen watches only what it shows.
 */
export function useCounter() {
  const [store] = useState(createCartStore);
  useEffect(() => store.comeOnScreen(), [store]);
  const [dialogs] = useState(createDialogs);
  const dialog = useStore(dialogs.state, ({ open }) => open);
  const { show } = dialogs;
  const online = useOfflineState((state) => state.online);
  const shop = useShopOrSnapshot();

  const pricing = usePricing(store, shop, online);
  const scanning = useScanning(store, dialogs);
  const sale = useSale(store, pricing, shop, show);
  const holds = useHolds({ store, pricing, online, startNewBill });
  useEstimateConversion(store);
  useCustomerDisplay(shop?.name ?? '', store, pricing, sale.done);

  function startNewBill() {
    store.moveOn();
    sale.reset();
    scanning.clearError();
  }

  function leaveDoneDialog() {
    store.startNext();
    sale.reset();
    scanning.clearError();
  }

  function pay() {
    // Money is taken only for a settled price: the server has had its say, and no scan or customer is still on its way.
    const unsettled = !isSettled(pricing.state.getState()) || store.turns.unfinished.getState() > 0;
    if (unsettled || sale.saving || !mayHideFields()) return;
    sale.reset();
    if (store.cart().estimate) sale.saveEstimate();
    else show({ kind: 'pay' });
  }

  const openDiscount = useCallback(
    (startOn: 'line' | 'bill') => {
      const line = store.cart().items[store.selected()]?.key;
      if (!dialogs.state.getState().open) dialogs.show({ kind: 'discount', startOn, line });
    },
    [store, dialogs],
  );

  return {
    store,
    online,
    shop,
    dialog,
    show,
    pricing,
    scanning,
    holds: { ...holds, hold: () => mayHideFields() && holds.hold() },
    sale,
    openDiscount,
    pay,
    leaveDoneDialog,
  };
}
