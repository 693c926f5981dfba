/*
 * Checks and stores the entries of the master lists. Each exported function applies the rules of
 * its own list and then hands over to `save`, which finds the stored entry, builds the new one,
 * refuses a name already taken, writes the audit entry and stores the result. What a draft may not
 * change is put back in the `build` callback, because that is where the stored entry is at hand.
 */
import { randomUUID } from 'node:crypto';
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type { Brand, Category, Colour, Location, SetRatio, SizeScale } from '@mirvo/domain/api/masters.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { STOCK_BUCKETS, type StockBucket } from '@mirvo/domain/journals.ts';
import { comparable } from '@mirvo/domain/text.ts';
import { audit } from '#core/audit.ts';
import type { Collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { pairsMoving } from '#transfers/transfers.ts';
import {
  brands,
  categories,
  colours,
  defaultLocation,
  locations,
  pastMainPlaces,
  setRatios,
  sizeScales,
} from './records.ts';

/**
 * A draft without an id, or with null, adds an entry. `code` and `builtIn` are left out because
 * they come from the stored entry and not from the request.
 */
type Draft<T> = Omit<T, 'id' | 'code' | 'builtIn'> & { id?: string | null };

/** Changes the entry with this id, or adds one; `build` makes it from its id and what is stored. */
function save<T extends { id: string; name: string }>(
  shop: ShopContext,
  list: Collection<T>,
  entity: string,
  id: string | null | undefined,
  build: (id: string, stored?: T) => T,
): T {
  const before = id ? list.get(shop, id) : undefined;
  const after = build(id ?? randomUUID(), before);
  // An entry is not its own namesake, so 'black' can be respelt 'Black'.
  const isNamesake = (entry: T) => entry.id !== after.id && comparable(entry.name) === comparable(after.name);
  // Older books may hold a name twice, and then one of the two is to be switched off.
  if (after.name !== before?.name && list.list(shop).some(isNamesake)) throw refusal('DUPLICATE', { name: after.name });
  audit(
    shop,
    before ? 'MASTER_EDIT' : 'MASTER_CREATE',
    { entity, name: after.name },
    { entity, entityId: after.id, before, after },
  );
  shop.emit('shop.updated');
  return list.put(shop, after);
}

export const saveBrand = (shop: ShopContext, draft: Draft<Brand>) =>
  save(shop, brands, 'brand', draft.id, (id) => ({ ...draft, id }));

export const saveColour = (shop: ShopContext, draft: Draft<Colour>) =>
  save(shop, colours, 'colour', draft.id, (id) => ({ ...draft, id }));

export function saveCategory(shop: ShopContext, draft: Draft<Category>): Category {
  // The result is dropped on purpose: `get` refuses an id that is not in the list, so no category
  // points to a missing chart.
  if (draft.sizeScaleId) sizeScales.get(shop, draft.sizeScaleId);
  // A category with a code keeps its stored name whatever the draft says. The rate counts for
  // FIXED alone; with another tax kind a draft rate of 500 is stored as 0.
  return save(shop, categories, 'category', draft.id, (id, stored) => ({
    ...draft,
    id,
    code: stored?.code ?? null,
    name: stored?.code ? stored.name : draft.name,
    gstRateBp: draft.taxKind === 'FIXED' ? draft.gstRateBp : 0,
  }));
}

export function saveSizeScale(shop: ShopContext, draft: Draft<SizeScale>): SizeScale {
  // This comes before the built-in case, so even switching off a built-in chart needs a draft
  // whose sizes differ.
  if (!allDifferent(draft.sizes)) throw refusal('SIZE_SCALE_DUPLICATE');
  return save(shop, sizeScales, 'sizeScale', draft.id, (id, stored) =>
    stored?.builtIn ? { ...stored, active: draft.active } : { ...draft, id, code: null, builtIn: false },
  );
}

export function saveSetRatio(shop: ShopContext, draft: Draft<SetRatio>): SetRatio {
  // Sizes and pairs belong together by position, so sizes 6 and 7 with the single count 1 are
  // refused.
  if (draft.sizes.length === 0 || draft.sizes.length !== draft.pairs.length) throw refusal('SET_RATIO_INVALID');
  if (!allDifferent(draft.sizes)) throw refusal('SIZE_SCALE_DUPLICATE');
  if (draft.sizeScaleId) sizeScales.get(shop, draft.sizeScaleId);
  return save(shop, setRatios, 'setRatio', draft.id, (id) => ({ ...draft, id }));
}

/** There is always one main location, in use; it loses the mark only by another taking it. */
export function saveLocation(shop: ShopContext, draft: Draft<Location>): Location {
  const main = defaultLocation(shop);
  // The main location stays main even if its draft says otherwise, and the next line keeps it
  // active for the same reason.
  const isDefault = draft.isDefault || draft.id === main.id;
  const active = isDefault || draft.active;
  if (!active && draft.id) {
    const levels = stockLevels.list(shop, { where: { locationId: draft.id } });
    // Absolute values keep a negative level from hiding a positive one: 2 in one bucket and -2 in
    // another count as 4, not 0.
    const heldIn = (...buckets: StockBucket[]) =>
      sumOf(levels, (level) => sumOf(buckets, (bucket) => Math.abs(level[bucket])));
    const pairs = heldIn(...STOCK_BUCKETS) + pairsMoving(shop, draft.id);
    // A transfer takes only good pairs, so whoever has moved those out needs to know how the rest can follow.
    const onlyMarked = pairs === heldIn('DAMAGED', 'SECONDS');
    // With 3 damaged pairs and nothing else both sums are 3, which gives LOCATION_HAS_SECONDS. One
    // good pair more makes it 4 against 3, and LOCATION_HAS_STOCK.
    if (pairs > 0) throw refusal(onlyMarked ? 'LOCATION_HAS_SECONDS' : 'LOCATION_HAS_STOCK', { pairs });
  }
  // The old main place gives up its mark before the new one is saved, and the moment is noted so
  // that `mainPlaceAt` can still find it for earlier sales.
  if (isDefault && draft.id !== main.id) {
    locations.update(shop, main.id, { isDefault: false });
    pastMainPlaces.add(shop, { locationId: main.id, until: shop.now });
  }
  return save(shop, locations, 'location', draft.id, (id) => ({ ...draft, id, isDefault, active }));
}
