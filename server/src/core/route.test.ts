/*
 * Runs real requests and sockets against one test server to pin down what happens around a route's
 * handler: the checks before it, the undoing of refused work, booking by id, hidden members,
 * events and approvals. A small `slips` collection and its routes, declared here at import, give
 * both suites their material. Each test opens shops of its own, so records of one test stay out of
 * the counts of another.
 */
import { randomUUID } from 'node:crypto';
import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import type { LoginRecord } from '@mirvo/domain/api/staff.ts';
import { io } from 'socket.io-client';
import { describe, expect, it, onTestFinished } from 'vitest';
import { z } from 'zod';
import { apiClient, bearer, codeOf, failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN, type Actor } from '#testing/testShop.ts';
import { afterCommit, fileAnswer } from './answers.ts';
import { collection } from './collection.ts';
import { takeNumber } from './numbering.ts';
import { refusal } from './refusal.ts';
import { get, post } from './route.ts';

const slips = collection<{ id: string; number: string; amount: number; cost: number }>('slips');
const slipRequest = z.object({ id: z.string(), amount: z.int() });
const slip = (amount = 100) => ({ id: randomUUID(), amount });

// The slip is saved, numbered and announced before anything can refuse it, so a refused request
// shows whether all three are undone.
post('/slips', { right: ['repair', 'create'], line: 'repair', body: slipRequest, once: true }, ({ shop, body }) => {
  const saved = slips.insert(shop, { ...body, number: takeNumber(shop, 'SL').number, cost: 7 });
  shop.emit('repair.changed', { id: saved.id });
  if (body.amount < 0) throw refusal('AMOUNT_INVALID');
  // `requireApproval` does not stop the handler, so needs add up: 600 gathers one, 1000 gathers
  // `DISCOUNT` and then `BELOW_COST`. The owner's slips gather none.
  if (body.amount > 500) shop.requireApproval('DISCOUNT', { amount: body.amount });
  if (body.amount > 900) shop.requireApproval('BELOW_COST');
  return saved;
});
get('/slips/:id', { right: 'anyStaff' }, ({ shop, params }) => slips.get(shop, params.id));
// Declared after `/slips/:id` on purpose or not, it still wins for this address, because
// `allRoutes` sorts fixed words before parameters.
get('/slips/all', { right: 'anyStaff', hide: { totals: ['total'] } }, ({ shop }) =>
  slips.page(shop, { page: 1, limit: 9 }),
);
get('/slips/sheet', { right: 'export' }, () =>
  afterCommit(async (transact) => {
    // Makes the answer truly asynchronous, so the count has to reach the database through
    // `transact`.
    await Promise.resolve();
    return fileAnswer({ name: 'a"b.csv', type: 'text/csv', body: `${transact((shop) => slips.count(shop))}` });
  }),
);

const server = testServer();

describe('a route', () => {
  it('checks sign-in, right, line and body, and keeps shops apart', async () => {
    const shop = await server.openShop();
    // Only retail is on, so the `repair` line of the POST route refuses this shop.
    const other = await server.openShop({
      lines: { retail: true, wholesale: false, production: false, repair: false },
    });
    const keeper = await shop.addStaff('STOCK_KEEPER');
    const { id } = await shop.post<{ id: string }>('/slips', slip());
    const token = shop.session.tokens.accessToken;

    // The order matches the expected list below. The second sends a good token, but in the query,
    // which counts only on routes with `tokenInQuery`. The last asks for a slip of another shop
    // and learns no more than that it is not found.
    const refused = await Promise.all(
      [
        apiClient(server.url).post('/slips', slip()),
        apiClient(server.url).get('/slips/all', { access_token: token }),
        keeper.post('/slips', slip()),
        other.post('/slips', slip()),
        shop.post('/slips', slip(1.5)),
        other.get(`/slips/${id}`),
      ].map(failureOf),
    );
    expect(refused.map(({ status, code }) => `${status} ${code}`)).toEqual([
      '401 UNAUTHORIZED',
      '401 UNAUTHORIZED',
      '403 FORBIDDEN',
      '403 LINE_OFF',
      '400 VALIDATION',
      '404 NOT_FOUND',
    ]);
    expect(refused[2]?.details).toEqual({ perm: 'repair:create' });
  });

  it('books an id once, and leaves nothing of a refused request', async () => {
    // June 2026 lies in the Indian financial year from April 2026 to March 2027, hence `26-27` in
    // the number.
    server.setClock('2026-06-01T10:00+05:30');
    const shop = await server.openShop();
    // This slip takes a number before it is refused. The next one still gets 0001, so the number
    // was given back.
    await failureOf(shop.post('/slips', slip(-1)));
    const request = slip();
    // Both are sent at once with the same id, and both must get the answer of a single booking.
    const answers = await Promise.all([shop.post('/slips', request), shop.post('/slips', request)]);
    expect(answers).toMatchObject([{ number: 'SL/26-27/0001' }, { number: 'SL/26-27/0001' }]);
    // The same id with amount 1 instead of 100 is no repeat but a conflict.
    expect((await failureOf(shop.post('/slips', { ...request, amount: 1 }))).code).toBe('ID_CONFLICT');
    expect(await shop.get('/slips/all')).toMatchObject({ total: 1 });
  });

  it('refuses what no request needs: endless nesting, and megabytes for the owner’s list', async () => {
    const shop = await server.openShop();
    // These 2,500 levels take only 5,000 characters, so a limit on size alone would let them
    // through.
    const nested = JSON.parse('['.repeat(2500) + ']'.repeat(2500));
    for (const payload of [{ nested }, { note: 'x'.repeat(1_000_000) }])
      expect(await codeOf(shop.post('/approvals', { kind: 'DISCOUNT', summary: 'Slip', payload }))).toBe('VALIDATION');
  });

  it('hides costs and totals from those without the right, and answers files', async () => {
    const shop = await server.openShop();
    const salesman = await shop.addStaff('SALESMAN');
    const request = slip();
    expect(await shop.post('/slips', request)).toHaveProperty('cost');
    // A repeat of the owner's request gets the first answer, yet without its cost: what is hidden
    // depends on who asks now.
    expect(await salesman.post('/slips', request)).not.toHaveProperty('cost');
    expect(await salesman.get('/slips/all')).toEqual({ rows: [{ ...request, number: expect.any(String) }] });

    // The count is 1 because the salesman's repeat booked nothing, and the quote in the file name
    // becomes an underscore in the header.
    const sheet = await shop.send('GET', '/slips/sheet');
    expect([await sheet.text(), sheet.headers.get('content-disposition')]).toEqual([
      '1',
      'attachment; filename="a_b.csv"',
    ]);
  });

  it('announces committed work to its own shop only', async () => {
    const [shop, other] = [await server.openShop(), await server.openShop()];
    const connect = (token: string) => {
      // Without `forceNew` the client could reuse one connection for the same address, and the two
      // tokens would not be tried apart.
      const socket = io(server.url, { path: '/ws', auth: { token }, transports: ['websocket'], forceNew: true });
      onTestFinished(() => void socket.close());
      return (event: string) => new Promise((resolve) => socket.once(event, resolve));
    };
    expect(await connect('wrong')('connect_error')).toMatchObject({ message: 'UNAUTHORIZED' });
    const next = connect(shop.session.tokens.accessToken);
    await next('connect');

    // Listening starts before the posts and takes the first event only. Had the other shop's slip
    // or the refused one been announced, its id would arrive first and fail the comparison.
    const heard = next('repair.changed');
    await other.post('/slips', slip());
    await failureOf(shop.post('/slips', slip(-1)));
    const { id } = await shop.post<{ id: string }>('/slips', slip());
    expect(await heard).toEqual({ id });
  });
});

describe('an approval', () => {
  // Sends a request that must be refused, then files an approval with the refusal's details as
  // payload. `repeat` sends the same body again with the approval's id, or another body or person
  // to show that it does not fit them.
  async function ask(asker: Actor, request: object, filedAs?: string) {
    const { details } = await failureOf(asker.post('/slips', request));
    const { id } = await asker.post<ApprovalRequest>('/approvals', {
      kind: filedAs ?? details.kind,
      summary: 'Slip',
      payload: details,
    });
    const repeat = (body = request, who = asker) =>
      apiClient(server.url, { ...bearer(who.session.tokens.accessToken), 'X-Approval-Id': id }).post('/slips', body);
    return { id, details, repeat };
  }

  it('covers every need of the one request that was refused, for the person who asked', async () => {
    const shop = await server.openShop();
    const cashier = await shop.addStaff('CASHIER');
    const colleague = await shop.addStaff('CASHIER', { name: 'Colleague' });
    const request = slip(1000);
    const { id, details, repeat } = await ask(cashier, request);
    expect(details).toMatchObject({ kind: 'DISCOUNT', amount: 1000, also: [{ kind: 'BELOW_COST' }] });
    // Asking again for the same thing finds the same approval, while another kind makes a new one.
    expect(await ask(cashier, request)).toMatchObject({ id });
    expect(await ask(cashier, request, 'RETURN')).not.toMatchObject({ id });
    // Nobody has decided yet, and an approval that is merely filed does not count.
    expect((await failureOf(repeat())).code).toBe('APPROVAL_REQUIRED');

    const byPin = (pin: string) => cashier.post(`/approvals/${id}/pin`, { approverId: shop.staff.id, pin });
    expect(await failureOf(byPin('0000'))).toMatchObject({ code: 'PIN_WRONG', status: 409 });
    // The failed attempt stays on record although its request was refused, and under the name of
    // the approver whose PIN was tried, not the cashier's.
    const [wrongPin] = await shop.get<LoginRecord[]>('/audit/logins');
    expect(wrongPin).toMatchObject({ staffName: shop.staff.name, success: false, reason: 'BAD_PIN' });
    await byPin(OWNER_PIN);
    // The amount is equal but `slip` makes a new id, so these are other contents than the approved
    // ones.
    expect((await failureOf(repeat(slip(1000)))).code).toBe('APPROVAL_REQUIRED');
    expect((await failureOf(repeat(request, colleague))).code).toBe('APPROVAL_REQUIRED');
    await repeat();
    expect(await cashier.get(`/approvals/${id}`)).toMatchObject({ status: 'USED' });
    expect(await shop.get('/slips/all')).toMatchObject({ total: 1 });

    const another = slip(600);
    expect(await shop.approved(cashier, (api) => api.post('/slips', another))).toMatchObject(another);
  });

  it('is decided once, never by the asker, and lapses', async () => {
    const shop = await server.openShop();
    const manager = await shop.addStaff('MANAGER');
    const decide = (who: Actor, id: string, approve = true) => who.post(`/approvals/${id}/decide`, { approve });
    // Two slips with different ids give two approvals: one to be rejected, one to be left until it
    // lapses.
    const [rejected, forgotten] = [await ask(manager, slip(600)), await ask(manager, slip(600))];

    expect(await manager.get('/approvals/meta/approvers')).toMatchObject([{ id: shop.staff.id, pinLength: 4 }]);
    expect((await failureOf(decide(manager, rejected.id))).code).toBe('FORBIDDEN');
    await decide(shop, rejected.id, false);
    expect((await failureOf(decide(shop, rejected.id))).code).toBe('APPROVAL_NOT_PENDING');
    expect((await failureOf(rejected.repeat())).code).toBe('APPROVAL_REQUIRED');

    // After 16 minutes the undecided approval can no longer be granted and has left the pending
    // list.
    server.passMinutes(16);
    expect((await failureOf(decide(shop, forgotten.id))).code).toBe('APPROVAL_EXPIRED');
    expect(await shop.get('/approvals', { status: 'PENDING' })).toEqual([]);
  });
});
