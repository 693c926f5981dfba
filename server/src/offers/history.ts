import { addDays } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { offers, pastOffers, type StoredOffer } from './records.ts';

/** No device is offline for longer. */
const DAYS_KNOWN = 30;

/** Keeps the terms of an offer that is about to change or to go. */
export function keepPastOffer(shop: ShopContext, offer: StoredOffer): void {
  pastOffers.add(shop, { offer, until: shop.now });
}

/** The shop's offers as they stood before each of their changes, the latest first. */
export function formerOffers(shop: ShopContext): StoredOffer[][] {
  const versions = [
    ...offers.list(shop).map((offer) => ({ offer, until: shop.now })),
    ...pastOffers.list(shop, { where: { until: { from: addDays(shop.today, -DAYS_KNOWN) } } }),
  ].toSorted((a, b) => a.offer.createdAt.localeCompare(b.offer.createdAt));
  const changes = new Set(versions.flatMap(({ offer, until }) => [until, offer.updatedAt]));
  return [...changes]
    .toSorted()
    .toReversed()
    .map((change) =>
      versions.filter(({ offer, until }) => offer.updatedAt < change && change <= until).map(({ offer }) => offer),
    );
}
