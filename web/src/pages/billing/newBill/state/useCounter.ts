import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { mayHideFields } from '#ui/unreadFields.ts';
import { createCartStore } from './cartStore.ts';
import { createDialogs } from './counterDialog.ts';
import { until } from './until.ts';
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
  /** Others make only estimates. */
  const mayBill = useCurrentStaffRights().can('billing', 'create');
  const shop = useShopOrSnapshot();
  const scanField = useRef<HTMLInputElement>(null);

  const pricing = usePricing(store, shop, online);
  const scanning = useScanning(store, dialogs);
  const sale = useSale(store, pricing, shop, dialogs);
  const holds = useHolds({ store, pricing, online, startNewBill });
  useEstimateConversion(store, holds.holdCart);
  useCustomerDisplay(shop?.name ?? '', store, pricing, sale.done);

  function startNewBill() {
    store.moveOn();
    sale.reset();
    // The bill that was put on hold may lack what nobody has read yet.
    scanning.goOn();
  }

  function leaveDoneDialog() {
    store.startNext();
    sale.reset();
    // An estimate may lack what was not found. A bill is not paid before that is read.
    if (sale.done?.kind === 'BILL') scanning.clearError();
  }

  /**
   * At once, since the amount is typed next: the price, scans and even the bill before it may still be on their way. It
   * closes again if they leave nothing to pay.
   */
  async function openPayment(bill: number) {
    if (dialogs.state.getState().open) return;
    const pressedAt = performance.now();
    sale.reset();
    show({ kind: 'pay' });
    await until(store.turns.unfinished, (jobs) => jobs === 0);
    // The payment would hide that a pair is not on the bill.
    const isTooSoon = store.turns.isMissUnread(pressedAt);
    if (isTooSoon || store.openBill() !== bill || !store.hasLines()) dialogs.interruptForScan();
  }

  function pay() {
    if (!store.isBegun() || sale.saving || pricing.state.getState().error || !mayHideFields()) return;
    const bill = store.openBill();
    if (!mayBill || store.billNumbered(bill)?.estimate) sale.saveEstimate();
    else void openPayment(bill);
  }

  const selectedLine = useCallback(() => store.cart().items[store.selected()]?.key, [store]);
  const openDiscount = useCallback(
    (startOn: 'line' | 'bill') => {
      if (!dialogs.state.getState().open) dialogs.show({ kind: 'discount', startOn, line: selectedLine() });
    },
    [selectedLine, dialogs],
  );

  /** At once, like the payment, since the figure is typed next. Its pair may still be on its way. */
  function discountScanned() {
    if (dialogs.state.getState().open) return;
    const awaiting = { kind: 'discount', startOn: 'line', line: undefined, awaited: true } as const;
    const isAwaiting = () => dialogs.state.getState().open === awaiting;
    dialogs.show(awaiting);
    store.turns.afterScan(() => {
      if (isAwaiting()) dialogs.show({ ...awaiting, line: selectedLine(), awaited: false });
    });
    void until(store.turns.unfinished, (jobs) => jobs === 0).then(() => isAwaiting() && dialogs.interruptForScan());
  }

  return {
    store,
    online,
    mayBill,
    shop,
    dialog,
    show,
    scanField,
    pricing,
    scanning,
    holds: { ...holds, hold: () => mayHideFields() && holds.hold() },
    sale,
    openDiscount,
    discountScanned,
    pay,
    leaveDoneDialog,
  };
}
