import { searchQuery, type SearchAnswer } from '@mirvo/domain/api/search.ts';
import { holdsRight } from '#core/rights.ts';
import { get } from '#core/route.ts';
import { searchSources } from '#core/searchSources.ts';

const HITS_PER_GROUP = 10;
const MIN_LENGTH = 2;

const exactFirst = (a: { match: string }, b: { match: string }) =>
  Number(b.match === 'EXACT') - Number(a.match === 'EXACT');

get('/search', { right: 'anyStaff', query: searchQuery }, ({ shop, query: { q } }): SearchAnswer => {
  const groups = (q.length < MIN_LENGTH ? [] : searchSources)
    .filter(({ right, line }) => holdsRight(shop.staff, right) && (!line || shop.settings.lines[line]))
    .map(({ type, find }) => ({
      type,
      hits: find(shop, q, HITS_PER_GROUP)
        .map((hit) => ({ ...hit, type }))
        .toSorted(exactFirst)
        .slice(0, HITS_PER_GROUP),
    }))
    .filter(({ hits }) => hits.length > 0)
    .toSorted(({ hits: [a] }, { hits: [b] }) => (a && b ? exactFirst(a, b) : 0));
  return { q, groups, results: groups.flatMap(({ hits }) => hits) };
});
