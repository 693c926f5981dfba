import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import { comparable } from '@mirvo/domain/text.ts';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiGet } from './http.ts';
import { tOr, useLanguage } from './messages.ts';

type Id = string | null | undefined;
type Coded = { code?: string | null; name: string } | null | undefined;

const NO_MASTERS: CatalogMasters = {
  brands: [],
  categories: [],
  scales: [],
  ratios: [],
  colours: [],
  locations: [],
  seasons: [],
};

export const mastersQuery = queryOptions({
  queryKey: ['catalog', 'masters'],
  queryFn: () => apiGet<CatalogMasters>('/catalog/masters'),
  staleTime: 300_000,
});

/** Looks an entry up by its id. One that is missing may have been added on another device since. */
function byId<Entry extends { id: string }>(
  entries: Entry[],
  onMissing: (id: string) => void,
): (id: Id) => Entry | undefined {
  const index = new Map(entries.map((entry) => [entry.id, entry]));
  return (id) => {
    if (!id) return undefined;
    const entry = index.get(id);
    if (!entry) onMissing(id);
    return entry;
  };
}

const active = <Entry extends { id: string; active: boolean }>(entries: Entry[], own?: Id) =>
  entries.filter((entry) => entry.active || entry.id === own);

/** Built-in categories and scales read in the user's language, the shop's own as they were typed. */
function labelOf(group: 'cat' | 'scale', entry: Coded): string {
  return entry?.code ? tOr(`footwear.${group}.${entry.code}`, entry.name) : (entry?.name ?? '');
}

/** Lists for choosing hold only active entries; lookups also find those switched off, which old bills still name. */
export function masterLookups(masters: CatalogMasters, onMissing: (id: string) => void = () => {}) {
  const brand = byId(masters.brands, onMissing);
  const category = byId(masters.categories, onMissing);
  const scale = byId(masters.scales, onMissing);
  const location = byId(masters.locations, onMissing);
  const colours = new Map(masters.colours.map((entry) => [comparable(entry.name), entry]));
  const colour = (name: Id) => (name ? colours.get(comparable(name)) : undefined);
  const ratios = active(masters.ratios);
  const locations = active(masters.locations);

  return {
    brands: active(masters.brands),
    categories: active(masters.categories),
    /** For a form whose record may have one that was switched off since. */
    brandsWith: (own: Id) => active(masters.brands, own),
    categoriesWith: (own: Id) => active(masters.categories, own),
    scales: active(masters.scales),
    ratios,
    locations,
    colours: masters.colours,
    seasons: masters.seasons,
    defaultLocation: locations.find((entry) => entry.isDefault) ?? locations[0],
    brand,
    category,
    scale,
    ratio: byId(masters.ratios, onMissing),
    location,
    colour,
    brandName: (id: Id) => brand(id)?.name ?? '',
    locationName: (id: Id) => location(id)?.name ?? '',
    categoryName: (id: Id) => labelOf('cat', category(id)),
    categoryLabel: (entry: Coded) => labelOf('cat', entry),
    scaleName: (id: Id) => labelOf('scale', scale(id)),
    scaleLabel: (entry: Coded) => labelOf('scale', entry),
    colourHex: (name: Id) => colour(name)?.hex ?? null,
    ratiosFor: (scaleId: Id) => ratios.filter((ratio) => !ratio.sizeScaleId || ratio.sizeScaleId === scaleId),
  };
}

/** Each is asked for once: what the shop has removed stays missing. */
const askedFor = new Set<string>();

export type MasterLookups = ReturnType<typeof masterLookups>;

/** The catalogue masters. While they are loading or have failed, every list is empty. */
export function useLookupMasters() {
  const { data, isLoading, error, refetch } = useQuery(mastersQuery);
  // Labels follow the language, so a change of language must redraw the caller.
  useLanguage();
  const lookups = useMemo(() => {
    function askFor(id: string) {
      if (!data || askedFor.has(id)) return;
      askedFor.add(id);
      // Not while a screen is being drawn.
      setTimeout(() => void refetch({ cancelRefetch: false }));
    }
    return masterLookups(data ?? NO_MASTERS, askFor);
  }, [data, refetch]);
  return useMemo(
    () => ({ ...lookups, isLoading, error, refetch, loaded: data !== undefined }),
    [lookups, isLoading, error, refetch, data],
  );
}
