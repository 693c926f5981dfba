/*
 * Answers a search by asking each source the person may use, for lines the shop has switched on,
 * and returns the hits both grouped by type and as one flat list.
 */
import { searchQuery, type SearchAnswer } from '@mirvo/domain/api/search.ts';
import { holdsRight } from '#core/rights.ts';
import { get } from '#core/route.ts';
import { searchSources } from '#core/searchSources.ts';

const HITS_PER_GROUP = 50;
const MIN_LENGTH = 2;

const exactFirst = (a: { match: string }, b: { match: string }) =>
  Number(b.match === 'EXACT') - Number(a.match === 'EXACT');

get('/search', { right: 'anyStaff', query: searchQuery }, ({ shop, query: { q } }): SearchAnswer => {
  // A query of one character asks no source at all and gets an empty answer.
  const found = (q.length < MIN_LENGTH ? [] : searchSources)
    .filter(({ right, line }) => holdsRight(shop.staff, right) && (!line || shop.settings.lines[line]))
    .flatMap(({ type, find }) => find(shop, q, HITS_PER_GROUP).map((hit) => ({ ...hit, type })));
  // A wholesale party is a customer too. Found twice, it could never be the one exact match that Enter opens.
  const partyIds = new Set(found.filter(({ type }) => type === 'PARTY').map(({ id }) => id));
  const hits = found.filter(({ type, id }) => type !== 'CUSTOMER' || !partyIds.has(id)).toSorted(exactFirst);
  // Groups follow their first hit, so after the stable sort a type with an exact match leads.
  const groups = [...Map.groupBy(hits, ({ type }) => type)].map(([type, ofType]) => ({ type, hits: ofType }));
  return { q, groups, results: groups.flatMap((group) => group.hits) };
});
