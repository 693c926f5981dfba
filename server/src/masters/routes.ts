/*
 * Registers the routes for a shop's master lists: one read that returns them together with the
 * season names, and one save route for each list. A save route names the right it needs and its
 * request schema, then hands the body to the matching function of `saveMaster.ts`, where the rules
 * are kept. Season names have no save route, as they are gathered from the readers in
 * `seasonSources`.
 */
import {
  saveBrandRequest,
  saveCategoryRequest,
  saveColourRequest,
  saveLocationRequest,
  saveSetRatioRequest,
  saveSizeScaleRequest,
  type CatalogMasters,
} from '@mirvo/domain/api/masters.ts';
import { comparable } from '@mirvo/domain/text.ts';
import type { Scope } from '#core/database.ts';
import { get, post } from '#core/route.ts';
import { brands, categories, colours, locations, seasonSources, setRatios, sizeScales } from './records.ts';
import { saveBrand, saveCategory, saveColour, saveLocation, saveSetRatio, saveSizeScale } from './saveMaster.ts';

/** One name of each season, however its articles have it. */
function seasonNames(shop: Scope): string[] {
  const names = seasonSources.flatMap((seasonsOf) => seasonsOf(shop));
  // The map is keyed by the comparable form, so a later spelling replaces an earlier one: 'Summer'
  // followed by 'summer' leaves 'summer'.
  return [...new Map(names.map((name) => [comparable(name), name])).values()].toSorted();
}

get('/catalog/masters', { right: 'anyStaff' }, ({ shop }): CatalogMasters => ({
  brands: brands.list(shop, { orderBy: 'name' }),
  categories: categories.list(shop),
  scales: sizeScales.list(shop),
  ratios: setRatios.list(shop),
  colours: colours.list(shop),
  locations: locations.list(shop),
  seasons: seasonNames(shop),
}));

const stockList = { right: ['stock', 'create'], once: 'contents' } as const;
/**
 * Size charts and locations ask for the right to edit settings, while the other lists are open to
 * whoever may create stock.
 */
const settingsList = { right: ['settings', 'edit'], once: 'contents' } as const;

post('/catalog/brands', { ...stockList, body: saveBrandRequest }, ({ shop, body }) => saveBrand(shop, body));
post('/catalog/categories', { ...stockList, body: saveCategoryRequest }, ({ shop, body }) => saveCategory(shop, body));
post('/catalog/set-ratios', { ...stockList, body: saveSetRatioRequest }, ({ shop, body }) => saveSetRatio(shop, body));
post('/catalog/colours', { ...stockList, body: saveColourRequest }, ({ shop, body }) => saveColour(shop, body));
post('/catalog/size-scales', { ...settingsList, body: saveSizeScaleRequest }, ({ shop, body }) =>
  saveSizeScale(shop, body),
);
post('/catalog/locations', { ...settingsList, body: saveLocationRequest }, ({ shop, body }) =>
  saveLocation(shop, body),
);
