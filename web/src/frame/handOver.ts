import { queryClient } from '#platform/queryClient.ts';
import { sessionStore } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
import { useToastStore } from '#platform/toast.ts';
import { DRAFT_KEY } from '#topics/cart/draftKey.ts';
import { publishCustomerDisplay } from '../pages/billing/display/displayChannel.ts';

const EMPTY_DISPLAY = { shopName: '', lines: [], pairs: 0, discount: 0, total: 0 };

/**
 * The next person must not see the costs cached for the last one, nor another shop this shop's records or its
 * unfinished bill. The same person unlocking keeps everything.
 */
export function forgetDataOnHandOver(): () => void {
  return sessionStore.subscribe((now, before) => {
    // A device that did not know its shop learns it from the very request that clearing would throw away.
    const shopChanged = before.shop !== null && now.shop?.id !== before.shop.id;
    if (shopChanged || now.staff?.id !== before.staff?.id) {
      queryClient.clear();
      useToastStore.setState({ toast: null });
    }
    if (shopChanged) {
      tabStorage.remove(DRAFT_KEY);
      publishCustomerDisplay(EMPTY_DISPLAY);
    }
  });
}
