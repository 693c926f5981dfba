import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { readLatest, readOfflineCatalogue } from '#topics/offline/catalogue.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { runningOffersQuery } from '../api.ts';
import type { CartStore } from './cartStore.ts';
import { createPricingStore, type PricingStore } from './pricingStore.ts';

const NO_OFFERS: OfferTerms[] = [];

/**
 * The newer of the server's answer and the device's copy, which is refreshed every five minutes. The query keeps both,
 * so that the list changes its identity only with its contents.
 */
function useRunningOffers(online: boolean): OfferTerms[] {
  const queryClient = useQueryClient();
  const { queryKey } = runningOffersQuery;
  const refreshedAt = useOfflineState((state) => state.lastSnapshot);
  useInvalidateOnSocketEvents({ 'offers.changed': [queryKey] });

  useEffect(() => {
    readOfflineCatalogue().then(
      (catalogue) => {
        const answeredAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt ?? 0;
        if (!catalogue || catalogue.offersAt < answeredAt) return;
        queryClient.setQueryData(queryKey, catalogue.offers, { updatedAt: catalogue.offersAt });
      },
      () => undefined,
    );
  }, [online, refreshedAt, queryClient, queryKey]);
  return useQuery({ ...runningOffersQuery, enabled: online }).data ?? NO_OFFERS;
}

/** Without the server, a pair that was scanned before its price changed would else sell at the old one. */
export const renewPairs = (store: CartStore): Promise<void> =>
  readLatest(store.cart().items.map((item) => item.v)).then(store.renew, () => undefined);

function useLatestPairs(store: CartStore): void {
  const refreshedAt = useOfflineState((state) => state.lastSnapshot);
  useEffect(() => {
    if (refreshedAt !== null && store.cart().items.length > 0) void renewPairs(store);
  }, [refreshedAt, store]);
}

/** The price of the cart under the shop's settings and running offers, for as long as the screen shows. */
export function usePricing(store: CartStore, shop: Shop | null, online: boolean): PricingStore {
  const settings = useMemo(() => pricingSettingsOf(shop), [shop]);
  const offers = useRunningOffers(online);
  useLatestPairs(store);
  const [pricing] = useState(() => createPricingStore(store, { settings, offers, online }));
  useLayoutEffect(() => pricing.follow(), [pricing]);
  useLayoutEffect(() => pricing.setTerms({ settings, offers, online }), [pricing, settings, offers, online]);
  return pricing;
}
