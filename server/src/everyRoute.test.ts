/*
 * Calls the server's registered routes over HTTP and checks rules that hold across them: who is
 * let in, that one shop cannot reach another's records, and that bad input is refused without a
 * crash. The routes come from allRoutes, so a new one is covered without a test of its own.
 * misfits makes the calls and returns the answers that break a pattern; expectNothingWritten also
 * compares the books of both shops before and after. The tests share busy, which is full of
 * records, and neighbour, which did no trading.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, it } from 'vitest';
import { allRoutes, type PublicRoute, type ShopRoute } from '#core/route.ts';
import { replaceShopRecords } from '#core/shopDump.ts';
import { bearer } from '#testing/apiClient.ts';
import { exampleOf } from '#testing/exampleOf.ts';
import { readBooks, recordsIn } from '#testing/readBooks.ts';
import { testServer } from '#testing/testServer.ts';
import type { Actor, TestShop } from '#testing/testShop.ts';
import { arrangeTradingDay } from '#testing/tradingDay.ts';
import { WITHOUT_ID } from '#testing/withoutId.ts';

type Route = ShopRoute | PublicRoute;

const server = testServer();
/** Every collection of `busy` holds a record under this id, so it names one whatever a route looks up. */
const ID = randomUUID();
let busy: TestShop;
let neighbour: TestShop;

beforeAll(async () => {
  [busy, neighbour] = [await server.openShop(), await server.openShop()];
  await arrangeTradingDay(busy);
  server.inShop(busy, (shop) => {
    // Adds a copy of each table's first record under ID and keeps the rest. The copy carries real
    // field values, so a route that finds it can work with it.
    const tables = Object.entries(readBooks(shop)).map(([name, all]) => [name, [...all, { ...all[0], id: ID }]]);
    replaceShopRecords(shop, recordsIn(Object.fromEntries(tables)));
  });
});

const shopRoutes = () => allRoutes().filter((route) => route.right !== 'public');
const tokenOf = (actor: Actor) => actor.session.tokens.accessToken;
const books = (shop: TestShop) => server.inShop(shop, readBooks);

/** What a body needs beyond the least of its schema, for the route to come as far as its record. */
const FURTHER_FIELDS: Partial<Record<string, object>> = {
  '/offers/:id': { valueBp: 1000 },
  '/production/materials/:id/adjust': { diffMilli: 1000 },
  '/schools/:id/bookings/class': { sizes: { 7: 1 } },
};
/**
 * The further fields are spread last, so they win over the example's own.
 */
const wellFormed = ({ path, body }: Route) => JSON.stringify({ ...exampleOf(body, ID), ...FURTHER_FIELDS[path] });

/** Calls each route, and lists those whose answer does not `fit`. An answer reads: 403 {"code":"FORBIDDEN"}. */
async function misfits(routes: Route[], token: string | null, fit: RegExp, bodyFor = wellFormed): Promise<string[]> {
  const found = [];
  for (const route of routes) {
    const { method, path } = route;
    const query = Object.entries(exampleOf('query' in route ? route.query : undefined, ID));
    // Every parameter in the path becomes ID, whatever its name, so /customers/:id is called as
    // /api/customers/ followed by ID.
    const address = new URL(`/api${path.replace(/:\w+/g, ID)}`, server.url);
    for (const [name, value] of query) address.searchParams.set(name, String(value));
    // fetch throws if a GET has a body, so one is added only for the other methods.
    const response = await fetch(address, {
      method,
      headers: token === null ? {} : bearer(token),
      ...(method !== 'GET' && { body: bodyFor(route) }),
    });
    const answer = `${response.status} ${await response.text()}`;
    // The whole answer is tested and only the report is shortened. Collecting the misfits shows
    // every failing route in one run.
    if (!fit.test(answer)) found.push(`${method} ${path}: ${answer.slice(0, 200)}`);
  }
  return found;
}

/**
 * With NOT_FOUND this matches 404 {"code":"NOT_FOUND" and what follows. The code must be the first
 * key, and a 2xx or 5xx answer never fits.
 */
const refusedWith = (...codes: string[]) => new RegExp(`^4\\d\\d \\{"code":"(${codes.join('|')})"`);

async function expectNothingWritten(...calls: Parameters<typeof misfits>): Promise<void> {
  // Both shops are read, since a stray write could land in the caller's books or in the other's.
  const before = [books(busy), books(neighbour)];
  expect(await misfits(...calls)).toEqual([]);
  expect([books(busy), books(neighbour)]).toEqual(before);
}

it('is public only for signing in', () => {
  const open = allRoutes().filter(({ right, path }) => right === 'public' && !path.startsWith('/auth/'));
  expect(open.map(({ path }) => path)).toEqual(['/shops']);
});

// The tokens are functions because this table is built while the file loads, before beforeAll has
// opened busy.
it.each([
  ['no token', () => null],
  ['the token that is only for renewing', () => busy.session.tokens.refreshToken],
])('turns away a caller with %s', (_, token) =>
  expectNothingWritten(shopRoutes(), token(), refusedWith('UNAUTHORIZED')),
);

it('turns away staff without its right', async () => {
  // Adding the member writes to busy, so it has to come before expectNothingWritten takes its
  // first reading.
  const nobody = await busy.addStaff('SALESMAN', { permissions: { modules: {}, special: {} } });
  const guarded = shopRoutes().filter(({ right }) => right !== 'anyStaff');
  await expectNothingWritten(guarded, tokenOf(nobody), refusedWith('FORBIDDEN'));
});

it("does not find another shop's record", async () => {
  // Shows first that the record exists and its owner can read it. Otherwise NOT_FOUND below would
  // prove nothing.
  expect(await busy.get(`/customers/${ID}`)).toMatchObject({ customer: { id: ID } });
  const byId = shopRoutes().filter(({ path }) => /:(id|\w+Id|file)\b/.test(path));
  await expectNothingWritten(byId, tokenOf(neighbour), refusedWith('NOT_FOUND', 'HOLD_GONE'));
});

it("lists nothing of another shop's", async () => {
  const lists = shopRoutes().filter(({ method, path }) => method === 'GET' && !path.includes(':'));
  // Accepts a 2xx or 4xx answer that has neither ID nor any of the three words in it. The s flag
  // lets the search run past line breaks.
  const withoutTheirs = new RegExp(`^[24](?!.*(${ID}|Derby|Selvam|Agra))`, 's');
  expect(await misfits(lists, tokenOf(neighbour), withoutTheirs)).toEqual([]);
});

it.each([
  ['is cut off', '{"id": "'],
  ['is a list', '[]'],
  ['is null', 'null'],
])('refuses a body that %s', (_, body) => {
  // Upload routes take a form instead of JSON and have their own test below.
  const takingJson = allRoutes().filter((route) => route.body && !('upload' in route));
  return expectNothingWritten(takingJson, tokenOf(busy), refusedWith('VALIDATION'), () => body);
});

it('asks for no id where others post without one', async () => {
  const routes = allRoutes().filter(({ method, path }) => method === 'POST' && WITHOUT_ID.test(path));
  // The body leaves out the id, and a refusal for other reasons is fine as long as it does not
  // name id as the faulty path.
  expect(await misfits(routes, tokenOf(busy), /^(?!.*"path":"id")/, () => '{"preview": false}')).toEqual([]);
});

it('refuses an upload that is no form', () => {
  const takingFiles = shopRoutes().filter(({ upload }) => upload);
  // The default JSON body is sent, which an upload route has to refuse as holding no file.
  return expectNothingWritten(takingFiles, tokenOf(busy), refusedWith('UPLOAD_EMPTY'));
});

it('does not break on an empty or a minimal request in an empty shop', async () => {
  // A shop of its own, because these calls may succeed and write. Refusals are fine here, and only
  // an answer such as a 500 counts as a break.
  const token = tokenOf(await server.openShop());
  expect(await misfits(allRoutes(), token, /^[234]/, () => '{}')).toEqual([]);
  expect(await misfits(allRoutes(), token, /^[234]/)).toEqual([]);
});
