/*
 * Runs the session store, query client and tab storage through several changes of person and shop,
 * and checks what survives each one. One subscription serves all the cases, so each case first
 * puts the session into a known state.
 */
import { expect, test } from 'vitest';
import { queryClient } from '#platform/queryClient.ts';
import { sessionStore } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
import { signInAs } from '#platform/testSession.ts';
import { forgetDataOnHandOver } from './handOver.ts';

const { lock, logout, setShop } = sessionStore.getState();
const shop = (id: string) => ({ id, name: id, code: id });
forgetDataOnHandOver();

test('a device that learns which shop it is in keeps what it is loading', () => {
  sessionStore.getState().forgetDevice();
  queryClient.setQueryData(['people'], 1);
  setShop(shop('one'));
  expect(queryClient.getQueryData(['people'])).toBe(1);
});

test.each([
  ['the same person unlocking', () => signInAs('asha'), { costs: true, draft: true }],
  ['signing out', logout, { costs: false, draft: true }],
  ['another person', () => signInAs('ravi'), { costs: false, draft: true }],
  ['another shop', () => setShop(shop('two')), { costs: false, draft: false }],
])('what is kept after %s', (_, change, kept) => {
  setShop(shop('one'));
  signInAs('asha');
  queryClient.setQueryData(['costs'], 1);
  tabStorage.set('mirvo.bill.draft', '{}');
  // The session's person must keep the same id through the lock; otherwise the cache would already
  // be empty before asha unlocks, and the first case would fail.
  lock();

  change();
  expect({
    costs: queryClient.getQueryData(['costs']) === 1,
    draft: tabStorage.get('mirvo.bill.draft') !== null,
  }).toEqual(kept);
});
