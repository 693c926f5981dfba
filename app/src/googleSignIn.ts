import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { GoogleAuthCode } from '@mirvo/domain/bridge.ts';

const AUTHORISATION_ENDPOINT = 'https://accounts.google.com/o/oauth2/v2/auth';
const WAIT_MS = 5 * 60_000;

interface Desktop {
  openInBrowser(url: string): Promise<void>;
  focusWindow(): void;
}

const closingPage = (signedIn: boolean) => `<!doctype html><meta charset="utf-8"><title>Mirvo</title>
<body style="font-family: system-ui, sans-serif; text-align: center; margin-top: 20vh; background: #FAF6F1">
<h1>Mirvo</h1><p>${signedIn ? 'Signed in. You can close this tab and return to Mirvo.' : 'Sign-in was cancelled.'}</p>`;

/**
 * Signs in through the system's browser, with a loopback redirect and PKCE. Only the code comes back: the shop's
 * server holds the client secret and redeems it.
 */
export async function googleSignIn(
  clientId: string,
  desktop: Desktop,
  waitMs = WAIT_MS,
): Promise<GoogleAuthCode | null> {
  const codeVerifier = randomBytes(48).toString('base64url');
  const state = randomBytes(16).toString('hex');
  const { promise: outcome, resolve: settle } = Promise.withResolvers<string | null>();

  const listener = createServer((request, response) => {
    const url = URL.parse(request.url ?? '', 'http://127.0.0.1');
    response.setHeader('Connection', 'close');
    if (url?.pathname !== '/callback') return void response.writeHead(404).end();
    const code = (url.searchParams.get('state') === state && url.searchParams.get('code')) || null;
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(closingPage(code !== null));
    desktop.focusWindow();
    settle(code);
  });
  const timer = setTimeout(() => settle(null), waitMs);

  try {
    await once(listener.listen(0, '127.0.0.1'), 'listening');
    const address = listener.address();
    if (typeof address !== 'object' || !address) return null;
    const redirectUri = `http://127.0.0.1:${address.port}/callback`;
    const query = new URLSearchParams({
      client_id: clientId,
      redirect_uri: redirectUri,
      response_type: 'code',
      scope: 'openid email profile',
      code_challenge: createHash('sha256').update(codeVerifier).digest('base64url'),
      code_challenge_method: 'S256',
      state,
      prompt: 'select_account',
    });
    desktop.openInBrowser(`${AUTHORISATION_ENDPOINT}?${query.toString()}`).catch(() => settle(null));
    const code = await outcome;
    return code === null ? null : { code, codeVerifier, redirectUri };
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
    listener.close();
  }
}
