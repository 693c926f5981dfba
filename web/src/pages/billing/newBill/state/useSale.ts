import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { useState } from 'react';
import { isNetworkError } from '#platform/apiError.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { showToast } from '#ui/toast.ts';
import { usePosting } from '#ui/usePosting.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import type { CartStore } from './cartStore.ts';
import type { ShowDialog } from './counterDialog.ts';
import type { PricingStore } from './pricingStore.ts';
import { type Sale, saveBill, saveEstimate } from './saveSale.ts';

/** The end of a bill: saving it, and what the done dialog shows afterwards. */
export function useSale(store: CartStore, pricing: PricingStore, shop: Shop | null, show: ShowDialog) {
  const [done, setDone] = useState<SaleDone | null>(null);

  function currentSale(): Sale {
    const cart = store.cart();
    return { cart, shop, request: pricing.requestOf(cart), shown: pricing.bill(), local: pricing.localPriceOf(cart) };
  }

  async function saveOrPriceAgain(save: (sale: Sale) => Promise<SaleDone>) {
    try {
      const saved = await save(currentSale());
      // Here, since the cashier may have left the page meanwhile.
      store.markSold();
      return saved;
    } catch (error) {
      if (!isNetworkError(error)) pricing.priceAgain();
      throw error;
    }
  }

  const posting = usePosting(saveOrPriceAgain, {
    inline: true,
    reportRefusal: true,
    refresh: [['sales']],
    onSuccess(saved) {
      setDone(saved);
      show(null);
    },
  });

  // An estimate has no payment dialog to show its failure in.
  const saveEstimateOrToast = (sale: Sale) =>
    saveEstimate(sale).catch((error: unknown) => {
      showToast(billingErrorText(error), 'error');
      throw error;
    });

  return {
    done,
    saving: posting.busy,
    error: posting.error,
    saveBill: (payments: Tender[], dueDate: string | null) =>
      void posting.run((sale) => saveBill(sale, payments, dueDate)),
    saveEstimate: () => void posting.run(saveEstimateOrToast),
    reset() {
      posting.reset();
      setDone(null);
    },
  };
}
