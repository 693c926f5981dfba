import { expect, test } from 'vitest';
import { ApiError } from './apiError.ts';
import { watchAttempts } from './attempts.ts';
import { noteBooksState } from './booksState.ts';
import { signInAs } from './testSession.ts';

test('a retry goes out under the key of the attempt that got no answer, but not what the next person enters', async () => {
  noteBooksState('1');
  const keys: (string | undefined)[] = [];
  const send = (isAnswered: boolean) =>
    watchAttempts('/staff', { name: 'Meera' }, async (_, headers) => {
      keys.push(headers?.['Idempotency-Key']);
      if (!isAnswered) throw new ApiError('NETWORK', 0);
    }).catch(() => undefined);
  signInAs('asha');
  await send(false);
  signInAs('ravi');
  await send(true);
  signInAs('asha');
  await send(true);
  await send(true);
  expect(new Set(keys).size).toBe(3);
  expect(keys[2]).toBe(keys[0]);
});
