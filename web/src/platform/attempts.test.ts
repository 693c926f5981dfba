/*
 * Tests how a write whose answer was lost is known again at the next press. A fake post stands in
 * for the server and loses its answer on demand. Attempts outlive a test in module state and
 * device storage, so each test starts on a server address of its own, under which nothing is found
 * yet.
 */
import { beforeEach, expect, test } from 'vitest';
import { ApiError } from './apiError.ts';
import { sendAs, watchAttempts } from './attempts.ts';
import { noteBooksState } from './booksState.ts';
import { isRecord } from './record.ts';
import { serverOrigin, storeServerAddress } from './serverAddress.ts';
import { deviceStorage } from './storage.ts';
import { signInAs } from './testSession.ts';

const LOST = new ApiError('NETWORK', 0);

const keys: unknown[] = [];

/** Sends as the form of that name, and answers the id that it went out under with the headers, or the failure. */
async function send(form: string, body: object, isAnswered = true): Promise<unknown> {
  const post = async (sent: unknown, headers?: Record<string, string>) => {
    keys.push(headers?.['Idempotency-Key']);
    if (!isAnswered) throw LOST;
    return [isRecord(sent) && sent.id, headers];
  };
  return sendAs(form, () => watchAttempts('/entries', body, post)).catch((error: unknown) => error);
}
const pay = (form: string, amount: number, isAnswered?: boolean) => send(form, { id: form, amount }, isAnswered);

let servers = 0;
// A fresh origin also keeps `knowsAdditions()` false until a test calls `noteBooksState` for it.
beforeEach(() => {
  storeServerAddress(`http://shop-${++servers}.test`);
  signInAs('asha');
});

test('the next entry has an id of its own, and only a true repeat takes up the old one', async () => {
  expect(await pay('a', 500_00, false)).toBe(LOST);
  expect(await pay('b', 800_00)).toEqual(['b', undefined]);
  // Contents are compared without the id, so 500_00 from `c` matches what `a` lost and goes out as
  // `a`. The answer makes that attempt forgotten, which is why `d` keeps its own id.
  expect(await pay('c', 500_00)).toEqual(['a', undefined]);
  expect(await pay('d', 500_00)).toEqual(['d', undefined]);

  const voucher = (code: string, isAnswered?: boolean) => send(code, { id: code, amount: 500_00, code }, isAnswered);
  await voucher('GV-1', false);
  expect(await voucher('GV-2')).toEqual(['GV-2', undefined]);

  noteBooksState(serverOrigin(), '1');
  await pay('e', 500_00, false);
  expect(await pay('f', 500_00)).toEqual(['e', { 'If-None-Match': '*' }]);
  await pay('g', 500_00, false);
  storeServerAddress('http://other.test');
  expect(await pay('h', 500_00)).toEqual(['h', undefined]);
});

test.each([
  ['a changed retry', 'id', 800_00],
  ['a changed retry without an id', 'form', 800_00],
  ['any retry without an id', 'form', 500_00],
])(
  'a server that may take it for the first, or add it beside that, gets %s at the second press',
  async (_, id, amount) => {
    await send('a', { [id]: 'a', amount: 500_00 }, false);
    const heldBack = await send('a', { [id]: 'a', amount });
    expect(heldBack).toMatchObject({ code: 'ID_CONFLICT', details: { maybeSaved: expect.stringContaining('₹500') } });
    // With an id, `a` is not the name of form `b`, so the body is posted unwatched. Without one,
    // the refusal above has already forgotten the attempt.
    expect(await send('b', { [id]: 'a', amount })).not.toBeInstanceOf(ApiError);
  },
);

test('a cart keeps its id, but once it has changed, it never goes out under what was sent first', async () => {
  await pay('cart', 500_00, false);
  // The first refusal takes the attempt out of memory, and the second finds it in storage by the
  // cart's id. A refused amount is not added to what was sent, so 500_00 is still a plain repeat.
  for (const amount of [800_00, 900_00]) expect(await pay('cart', amount)).toMatchObject({ code: 'ID_CONFLICT' });
  expect(await pay('cart', 500_00)).toEqual(['cart', undefined]);
});

test('what has no id is known by a key beside it, but not for the next person, and its PIN is not stored', async () => {
  noteBooksState(serverOrigin(), '1');
  keys.length = 0;
  const add = (form: string, isAnswered?: boolean) => send(form, { name: 'Meera', pin: '2468' }, isAnswered);
  await add('a', false);
  expect(JSON.stringify(deviceStorage.getJson('mirvo.attempts'))).toMatch(/^(?!.*2468).*Meera/);
  signInAs('ravi');
  await add('b');
  signInAs('asha');
  await add('c');
  await add('d');
  // `c` repeats what asha lost and so reuses its key, while ravi's entry and `d`, sent after the
  // answer, get new ones: four requests, three keys.
  expect(keys[2]).toBe(keys[0]);
  expect(new Set(keys).size).toBe(3);
});
