import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { readOfflineCatalogue } from '#topics/offline/catalogue.ts';
import { runningOffersQuery } from '../api.ts';
import type { CartStore } from './cartStore.ts';
import { createPricingStore, type PricingStore } from './pricingStore.ts';

const NO_OFFERS: OfferTerms[] = [];

function useRunningOffers(online: boolean): OfferTerms[] {
  const running = useQuery({ ...runningOffersQuery, enabled: online }).data;
  const [stored, setStored] = useState(NO_OFFERS);
  useEffect(() => {
    readOfflineCatalogue().then(
      (catalogue) => setStored(catalogue?.offers ?? NO_OFFERS),
      () => undefined,
    );
  }, [online]);
  return running ?? stored;
}

/** The price of the cart under the shop's settings and running offers, for as long as the screen shows. */
export function usePricing(store: CartStore, shop: Shop | null, online: boolean): PricingStore {
  const settings = useMemo(() => pricingSettingsOf(shop), [shop]);
  const offers = useRunningOffers(online);
  const [pricing] = useState(() => createPricingStore(store, { settings, offers, online }));
  useLayoutEffect(() => pricing.follow(), [pricing]);
  useLayoutEffect(() => pricing.setTerms({ settings, offers, online }), [pricing, settings, offers, online]);
  return pricing;
}
