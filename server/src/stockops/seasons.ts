import type { SaveSeasonRequest, Season } from '@mirvo/domain/api/stockops.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

export const seasons = collection<Season>('seasons', { what: 'season' });

export function saveSeason(shop: ShopContext, { id, ...fields }: SaveSeasonRequest): Season {
  const { name, startDate, endDate } = fields;
  if (endDate < startDate) throw refusal('SEASON_DATES_INVALID');
  // Articles find their season by its name.
  if (seasons.first(shop, { where: { id: { not: id }, name: { sameText: name } } })) throw refusal('DUPLICATE');
  const season = id ? seasons.update(shop, id, fields) : seasons.add(shop, fields);
  audit(shop, id ? 'SEASON_EDIT' : 'SEASON_CREATE', { name, startDate, endDate }, { entityId: season.id });
  return season;
}

export function deleteSeason(shop: ShopContext, id: string): void {
  audit(shop, 'SEASON_DELETE', { name: seasons.get(shop, id).name }, { entityId: id });
  seasons.remove(shop, id);
}
