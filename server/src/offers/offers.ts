import type { Offer, OfferFields } from '@mirvo/domain/api/offers.ts';
import { type OfferScope, offerStateOn } from '@mirvo/domain/offerTerms.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { coupons, offers } from './records.ts';

export function listOffers(shop: ShopContext): Offer[] {
  return offers.list(shop).map((offer) => ({ ...offer, state: offerStateOn(offer, shop.today) }));
}

/**
 * The offers that a counter prices with, in the order that breaks their ties. Those yet to start are
 * among them, so that a counter which goes offline tonight still prices tomorrow's bills rightly.
 */
export function runningOffers(shop: ShopContext): Offer[] {
  return listOffers(shop).filter(
    ({ state, couponOnly }) => !couponOnly && (state === 'RUNNING' || state === 'UPCOMING'),
  );
}

function hasItsValue({ kind, valueBp, amount, buyQty, getQty }: OfferFields): boolean {
  switch (kind) {
    case 'PERCENT_OFF':
    case 'SECOND_PAIR_PERCENT':
      return !!valueBp;
    case 'AMOUNT_OFF':
    case 'FIXED_PRICE':
      return !!amount;
    case 'BUY_X_GET_Y':
      return !!buyQty && !!getQty && valueBp !== 0;
    case 'COMBO':
    case 'BILL_VALUE':
      return !!valueBp || !!amount;
  }
}

/** Brands, categories, articles or seasons are named one by one, and an offer on none of them would run and give nothing. */
function coversNothing(scope: OfferScope | null | undefined): boolean {
  return !!scope && scope.type !== 'ALL' && scope.type !== 'CLEARANCE' && !scope.ids?.length;
}

/** Changes the offer with this id, or adds one. */
export function saveOffer(shop: ShopContext, fields: OfferFields, id?: string): Offer {
  const { name, kind, startDate, endDate, fromTime, toTime } = fields;
  if (!hasItsValue(fields) || (kind === 'COMBO' && !fields.comboScope)) throw refusal('OFFER_VALUE_INVALID');
  if (fields.active && [fields.scope, fields.comboScope].some(coversNothing)) throw refusal('OFFER_VALUE_INVALID');
  if (startDate && endDate && endDate < startDate) throw refusal('OFFER_DATES_INVALID');
  if (!fromTime !== !toTime) throw refusal('OFFER_HOURS_INVALID');

  const before = id ? offers.get(shop, id) : undefined;
  const after = before
    ? offers.put(shop, { ...before, ...fields, updatedAt: shop.now })
    : offers.add(shop, { ...fields, createdAt: shop.now, updatedAt: shop.now });
  audit(shop, before ? 'OFFER_EDIT' : 'OFFER_CREATE', { name, kind }, { entityId: after.id, before, after });
  shop.emit('offers.changed');
  return { ...after, state: offerStateOn(after, shop.today) };
}

export function deleteOffer(shop: ShopContext, id: string): void {
  const before = offers.get(shop, id);
  if (coupons.count(shop, { where: { offerId: id } }) > 0) throw refusal('OFFER_HAS_COUPONS');
  offers.remove(shop, id);
  audit(shop, 'OFFER_DELETE', { name: before.name }, { entityId: id, before });
  shop.emit('offers.changed');
}
