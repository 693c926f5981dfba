import type { Shop } from '@mirvo/domain/api/shop.ts';
import { type PricingSettings, pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { changedKeys } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** Settings that bills were priced by, and until when. */
const pastPricing = collection<{ id: string; settings: PricingSettings; until: string }>('pastPricing');

/** Saves the shop, and keeps the settings that priced its bills: a counter without a connection goes on by them. */
export function saveShop(shop: ShopContext, changes: Partial<Shop>): Shop {
  const settings = pricingSettingsOf(shop.profile);
  const saved = shop.saveProfile(changes);
  if (changedKeys(settings, pricingSettingsOf(saved)).length > 0) pastPricing.add(shop, { settings, until: shop.now });
  return saved;
}

export const pricingChanges = (shop: ShopContext): string[] => pastPricing.list(shop).map(({ until }) => until);

/** The present settings, or those from before a moment. */
export function pricingSettings(shop: ShopContext, before?: string): PricingSettings {
  const past = before && pastPricing.first(shop, { where: { until: { from: before } }, orderBy: 'until' });
  return past ? past.settings : pricingSettingsOf(shop.profile);
}
