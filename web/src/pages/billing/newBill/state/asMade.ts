import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { BillCart } from '#topics/cart/cart.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import type { PricedBy } from './pricingStore.ts';

/** What the bill was made from. The shop may have changed any of it, or lost it, when an offline bill arrives. */
export function asMadeFrom(
  { items, customer }: BillCart,
  { offers: given, lines }: BillPreview,
  { settings, offers, at }: PricedBy,
  cashierId: string | null,
): SaveInvoiceRequest['asMade'] {
  return {
    cashierId,
    customer,
    pricedAt: new Date(at).toISOString(),
    lineTotals: lines.map(({ total }) => total),
    // Costs are nobody's business in a stored request.
    pairs: items.map(({ v: { cost: _cost, ...facts } }) => facts),
    offers: offers
      .filter(({ id }) => given.some((offer) => offer.id === id))
      .map(({ scope, ...terms }) => ({ ...terms, scope: scope ?? undefined })),
    settings,
  };
}
