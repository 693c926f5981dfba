import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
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

function byId<Entry extends { id: string }>(entries: Entry[]): (id: Id) => Entry | undefined {
  const index = new Map(entries.map((entry) => [entry.id, entry]));
  return (id) => (id ? index.get(id) : undefined);
}

const active = <Entry extends { active: boolean }>(entries: Entry[]) => entries.filter((entry) => entry.active);

/** Built-in categories and scales read in the user's language, the shop's own as they were typed. */
function labelOf(group: 'cat' | 'scale', entry: Coded): string {
  return entry?.code ? tOr(`footwear.${group}.${entry.code}`, entry.name) : (entry?.name ?? '');
}

/** Lists for choosing hold only active entries; lookups also find those switched off, which old bills still name. */
export function masterLookups(masters: CatalogMasters) {
  const brand = byId(masters.brands);
  const category = byId(masters.categories);
  const scale = byId(masters.scales);
  const location = byId(masters.locations);
  const colours = new Map(masters.colours.map((entry) => [entry.name.toLowerCase(), entry]));
  const colour = (name: Id) => (name ? colours.get(name.toLowerCase()) : undefined);
  const ratios = active(masters.ratios);
  const locations = active(masters.locations);

  return {
    brands: active(masters.brands),
    categories: active(masters.categories),
    scales: active(masters.scales),
    ratios,
    locations,
    colours: masters.colours,
    seasons: masters.seasons,
    defaultLocation: locations.find((entry) => entry.isDefault) ?? locations[0],
    brand,
    category,
    scale,
    ratio: byId(masters.ratios),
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

export type MasterLookups = ReturnType<typeof masterLookups>;

/** The catalogue masters. While they are loading or have failed, every list is empty. */
export function useLookupMasters() {
  const { data, isLoading, error, refetch } = useQuery(mastersQuery);
  // Labels follow the language, so a change of language must redraw the caller.
  useLanguage();
  const lookups = useMemo(() => masterLookups(data ?? NO_MASTERS), [data]);
  return useMemo(
    () => ({ ...lookups, isLoading, error, refetch, loaded: data !== undefined }),
    [lookups, isLoading, error, refetch, data],
  );
}
