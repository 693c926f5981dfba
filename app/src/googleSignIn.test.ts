import { createHash } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { googleSignIn } from './googleSignIn.ts';

async function begin(waitMs?: number) {
  const opened = Promise.withResolvers<string>();
  const desktop = { openInBrowser: async (url: string) => opened.resolve(url), focusWindow: vi.fn() };
  const outcome = googleSignIn('client-1', desktop, waitMs);
  const asked = Object.fromEntries(new URL(await opened.promise).searchParams);
  const comeBack = async (query: string) => (await fetch(`${asked.redirect_uri}?${query}`)).text();
  return { outcome, asked, comeBack, desktop };
}

test('hands over the code with the verifier of the challenge that the browser was given', async () => {
  const { outcome, asked, comeBack, desktop } = await begin();
  expect((await fetch(new URL('/favicon.ico', asked.redirect_uri))).status).toBe(404);
  expect(await comeBack(`state=${asked.state}&code=abc`)).toContain('Signed in.');

  const answer = await outcome;
  expect(answer).toMatchObject({ code: 'abc', redirectUri: asked.redirect_uri });
  const digest = createHash('sha256').update(answer?.codeVerifier ?? '');
  expect(asked.code_challenge).toBe(digest.digest('base64url'));
  expect(desktop.focusWindow).toHaveBeenCalledOnce();
});

test.each(['state=forged&code=abc', 'state=STATE&error=access_denied'])('%s cancels for good', async (query) => {
  const { outcome, asked, comeBack } = await begin();
  expect(await comeBack(query.replace('STATE', asked.state ?? ''))).toContain('Sign-in was cancelled.');
  expect(await outcome).toBeNull();
  await expect(comeBack(`state=${asked.state}&code=abc`)).rejects.toThrow();
});

test('gives up and frees its port when nobody comes back', async () => {
  const { outcome, comeBack } = await begin(50);
  expect(await outcome).toBeNull();
  await expect(comeBack('')).rejects.toThrow();
});
