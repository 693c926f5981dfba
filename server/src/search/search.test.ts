/*
 * Registers two sources of its own and checks through the server that exact hits lead and that a
 * source guarded by a right stays silent for staff without it.
 */
import type { SearchAnswer } from '@mirvo/domain/api/search.ts';
import { expect, it } from 'vitest';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { testServer } from '#testing/testServer.ts';

const hitsAmong = (titles: string[]) => (_shop: unknown, text: string) =>
  titles.map((title) => ({ id: title, title, match: matchOf(text, title) }));
searchSource({ type: 'OPEN', right: 'anyStaff', find: hitsAmong(['AB-12']) });
searchSource({ type: 'GUARDED', right: ['purchases', 'view'], find: hitsAmong(['AB-10', 'AB-1']) });

const server = testServer();

it('puts exact matches first, and searches only what the person may see', async () => {
  const shop = await server.openShop();
  const salesman = await shop.addStaff('SALESMAN');
  const titles = ({ results }: SearchAnswer) => results.map(({ title }) => title);
  // The padded lower-case query still matches exactly. AB-1 lifts its whole group, so AB-10 comes
  // before AB-12 although OPEN was registered first.
  expect(titles(await shop.get('/search', { q: ' ab-1 ' }))).toEqual(['AB-1', 'AB-10', 'AB-12']);
  expect(titles(await salesman.get('/search', { q: 'ab-1' }))).toEqual(['AB-12']);
  expect(titles(await shop.get('/search', { q: 'a' }))).toEqual([]);
});
