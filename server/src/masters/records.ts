import type { Brand, Category, Colour, Location, SetRatio, SizeScale } from '@mirvo/domain/api/masters.ts';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';

export const brands = collection<Brand>('brands', { what: 'brand' });
export const categories = collection<Category>('categories', { what: 'category' });
export const sizeScales = collection<SizeScale>('sizeScales', { what: 'sizeScale' });
export const setRatios = collection<SetRatio>('setRatios', { what: 'setRatio' });
export const colours = collection<Colour>('colours', { what: 'colour' });
export const locations = collection<Location>('locations', { what: 'location' });

/** Where bills and purchases take and put their pairs unless another place is picked. */
export function defaultLocation(shop: Scope): Location {
  const location = locations.first(shop, { where: { isDefault: true } });
  if (!location) throw refusal('NOT_FOUND', { what: 'location' });
  return location;
}

/** Places that were the main one, and until when. */
export const pastMainPlaces = collection<{ id: string; locationId: string; until: string }>('pastMainPlaces');

/** Where a pair was sold from at that moment. */
export function mainPlaceAt(shop: Scope, moment: string): Location {
  const past = pastMainPlaces.first(shop, { where: { until: { above: moment } }, orderBy: 'until' });
  const place = locations.find(shop, past?.locationId);
  return place?.active ? place : defaultLocation(shop);
}

/** The modules that know season names each add a reader here. */
export const seasonSources: ((shop: Scope) => string[])[] = [];

export function activeLocation(shop: Scope, id: string): Location {
  const location = locations.get(shop, id);
  if (!location.active) throw refusal('LOCATION_INACTIVE');
  return location;
}
