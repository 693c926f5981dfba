import type { ShopContext } from '#core/shopContext.ts';
import { offers, pastOffers, type StoredOffer } from './records.ts';

/** Keeps the terms of an offer that is about to change or to go. */
export function keepPastOffer(shop: ShopContext, offer: StoredOffer): void {
  pastOffers.add(shop, { offer, until: shop.now });
}

const versions = (shop: ShopContext) => [
  ...offers.list(shop).map((offer) => ({ offer, until: shop.now })),
  ...pastOffers.list(shop),
];

/** The moments at which offers came, changed or went. */
export const offerChanges = (shop: ShopContext): string[] =>
  versions(shop).flatMap(({ offer, until }) => [until, offer.updatedAt]);

/** The shop's offers as they stood before that moment. */
export function offersBefore(shop: ShopContext, moment: string): StoredOffer[] {
  return versions(shop)
    .filter(({ offer, until }) => offer.updatedAt < moment && moment <= until)
    .map(({ offer }) => offer)
    .toSorted((a, b) => a.createdAt.localeCompare(b.createdAt));
}
