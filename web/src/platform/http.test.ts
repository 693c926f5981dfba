/*
 * Tests the request functions against a replaced `fetch`. Each test that sends something tells
 * `serve` how to reply, then checks the result, the session, and often the list of requests that
 * went out. Address, session and approval handler are shared module state, so they are set anew
 * before each test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { buildUploadUrl, downloadFile } from './files.ts';
import { apiGet, apiPost, apiPostAsUser, setApprovalHandler } from './http.ts';
import { endVisit } from './pageVisit.ts';
import { path } from './path.ts';
import { normaliseServerAddress, storeServerAddress } from './serverAddress.ts';
import { sessionStore } from './session.ts';
import { signInAs } from './testSession.ts';

/**
 * A text body is sent as it stands, which lets a reply be HTML or a plain word. Anything else
 * becomes JSON, and a missing body stays empty.
 */
type Reply = [status: number, body?: unknown];
interface Seen {
  path: string;
  token: string | undefined;
  approvalId: string | null;
}

const BASE = 'http://shop.test:4320/api';
const EXPIRED: Reply = [401, { code: 'UNAUTHORIZED' }];
const RENEWED: Reply = [200, { accessToken: 'fresh', refreshToken: 'fresh-refresh' }];
const session = () => sessionStore.getState();

/**
 * The list that comes back keeps growing as requests arrive, so a test may take it first and look
 * at it at the end.
 */
function serve(reply: (request: Seen) => Reply | Promise<Reply>): Seen[] {
  const seen: Seen[] = [];
  vi.stubGlobal('fetch', async (address: string, { headers, signal }: RequestInit) => {
    const header = (name: string) => new Headers(headers).get(name);
    const request = {
      path: address.replace(BASE, ''),
      token: header('Authorization')?.replace('Bearer ', ''),
      approvalId: header('X-Approval-Id'),
    };
    // Noted before the reply is worked out, so a request that fails or is never answered counts
    // too.
    seen.push(request);
    // The real `fetch` ends when its signal is aborted. Without this race, a reply that never
    // settles would leave the time-out test hanging.
    const aborted = new Promise<never>((_, reject) => signal?.addEventListener('abort', reject));
    const [status, body] = await Promise.race([reply(request), aborted]);
    return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status });
  });
  return seen;
}

beforeEach(async () => {
  // Lets the last test's renewal finish.
  await new Promise((resolve) => setTimeout(resolve));
  storeServerAddress('http://shop.test:4320/');
  // A handler left over from an earlier test would otherwise answer the approvals of the next one.
  setApprovalHandler(null);
  signInAs('asha');
});

describe('an expired token', () => {
  // `/slow` goes out with the old token but is refused only after `/a` and `/b` have been repeated
  // with the fresh one. Sharing a renewal that is still under way is not enough here: the late
  // request has to go again with the token that is already there.
  test('is renewed once for all requests, also for one whose refusal arrives late', async () => {
    const late = Promise.withResolvers<Reply>();
    const seen = serve(({ path, token }) => {
      if (path === '/auth/refresh') return RENEWED;
      if (token === 'fresh') return [200, { path }];
      return path === '/slow' ? late.promise : EXPIRED;
    });
    const slow = apiGet('/slow');
    expect(await Promise.all([apiGet('/a'), apiPost('/b')])).toEqual([{ path: '/a' }, { path: '/b' }]);
    await new Promise((resolve) => setTimeout(resolve));
    late.resolve(EXPIRED);

    expect(await slow).toEqual({ path: '/slow' });
    expect(seen.filter((request) => request.path === '/auth/refresh')).toHaveLength(1);
  });

  // Here the renewal itself is refused with a 401. The next test has it fail without such a
  // verdict, and then the session must stay.
  test('signs the staff out when it cannot be renewed', async () => {
    serve(() => EXPIRED);
    await expect(apiGet('/a')).rejects.toMatchObject({ code: 'UNAUTHORIZED', status: 401 });
    expect(session()).toMatchObject({ staff: null, tokens: null });
  });

  test.each([
    ['no answer', () => Promise.reject(new TypeError('offline')), 'NETWORK'],
    ['a server that is just starting', (): Reply => [502], 'SERVER_ERROR'],
  ])('keeps its person signed in when the renewal meets %s', async (_, renewal, code) => {
    serve(({ path }) => (path === '/auth/refresh' ? renewal() : EXPIRED));
    await expect(apiGet('/a')).rejects.toMatchObject({ code });
    expect(session().staff?.id).toBe('asha');
  });

  test('is not renewed a second time for the same request', async () => {
    const seen = serve(({ path }) => (path === '/auth/refresh' ? RENEWED : EXPIRED));
    await expect(apiGet('/a')).rejects.toMatchObject({ status: 401 });
    // The request, the renewal and one repeat. A further renewal after the second 401 could go
    // round for ever.
    expect(seen).toHaveLength(3);
  });

  test.each([
    ['signed out', () => session().logout(), RENEWED, undefined],
    ['been replaced', () => signInAs('ravi'), RENEWED, 'ravi-access'],
    ['been replaced and the renewal fails', () => signInAs('ravi'), EXPIRED, 'ravi-access'],
  ])('changes nothing once its owner has %s', async (_, meanwhile, outcome, token) => {
    const seen = serve(({ path }) => {
      if (path !== '/auth/refresh') return EXPIRED;
      // Runs while the renewal is under way, so its outcome reaches a session that is no longer
      // the one that asked.
      meanwhile();
      return outcome;
    });
    await expect(apiPost('/a')).rejects.toMatchObject({ status: 401 });
    expect(session().tokens?.accessToken).toBe(token);
    // The request and the renewal, but no repeat: a write that asha began must not go out under
    // ravi's token.
    expect(seen).toHaveLength(2);
  });

  test("is never assumed of a sign-in request or of the Google user's", async () => {
    const seen = serve(() => EXPIRED);
    session().setUser('google');
    await expect(apiPost('/auth/pin')).rejects.toMatchObject({ status: 401 });
    await expect(apiPostAsUser('/shops', {})).rejects.toMatchObject({ status: 401 });
    // Two requests and no `/auth/refresh` between them: a 401 here speaks of the PIN or of the
    // Google user's token, not of the staff's, so asha stays signed in.
    expect(seen.map((request) => request.token)).toEqual(['asha-access', 'google']);
    expect(session().staff?.id).toBe('asha');
  });
});

describe('a request that needs approval', () => {
  const details = { kind: 'DISCOUNT', amount: 50_000 };
  const refusal: Reply = [403, { code: 'APPROVAL_REQUIRED', details }];

  test('is repeated with the approval, also across a renewal', async () => {
    const handler = vi.fn(async () => 'ok-1');
    setApprovalHandler(handler);
    serve(({ path, token, approvalId }) => {
      if (path === '/auth/refresh') return RENEWED;
      // Approval is looked at before the token, which forces the longest way: 403, the handler's
      // `ok-1`, 401, renewal, then a repeat that must carry both the fresh token and `ok-1`. The
      // handler is still asked only once.
      if (!approvalId) return refusal;
      return token === 'fresh' ? [200, { approvalId }] : EXPIRED;
    });
    expect(await apiPost('/bills')).toEqual({ approvalId: 'ok-1' });
    expect(handler.mock.calls).toEqual([['DISCOUNT', details]]);
  });

  // With null, nobody approved. With an id that the server refuses again, its own refusal comes
  // through instead of a second question. Both keep the status and the details.
  test.each([
    [null, 'APPROVAL_CANCELLED'],
    ['refused-again', 'APPROVAL_REQUIRED'],
  ])('answered with %s fails as %s', async (approvalId, code) => {
    setApprovalHandler(async () => approvalId);
    serve(() => refusal);
    await expect(apiPost('/bills')).rejects.toMatchObject({ code, status: 403, details });
  });

  test.each([
    ['its page was left', endVisit],
    ['the screen locked', () => session().lock()],
  ])('asks nobody once %s', async (_, meanwhile) => {
    const handler = vi.fn(async () => 'ok-1');
    setApprovalHandler(handler);
    serve(() => {
      // The page is left or the screen locked before the refusal arrives, so the question would
      // come up where nobody expects it.
      meanwhile();
      return refusal;
    });
    await expect(apiPost('/bills')).rejects.toMatchObject({ code: 'APPROVAL_CANCELLED' });
    expect(handler).not.toHaveBeenCalled();
  });
});

// A page of HTML under status 200 did not come from the shop's server, so it counts as no answer,
// with status 0. Under a 502 the status is kept.
test.each<[string, () => Reply | Promise<Reply>, string, number]>([
  ['an empty 500', () => [500, ''], 'SERVER_ERROR', 500],
  ["a proxy's page", () => [502, '<h1>Bad gateway</h1>'], 'SERVER_ERROR', 502],
  ['a Wi-Fi login page', () => [200, '<h1>Log in</h1>'], 'NETWORK', 0],
  ['a time-out', () => new Promise(() => undefined), 'TIMEOUT', 0],
  ['no connection', () => Promise.reject(new TypeError('Failed to fetch')), 'NETWORK', 0],
])('%s becomes an error with a code', async (_, reply, code, status) => {
  serve(reply);
  await expect(apiGet('/a', undefined, { timeout: 200 })).rejects.toMatchObject({ code, status });
});

// Unlike the login page above, this must not count as a failure, or the person would send the same
// write again.
test('a write that the server answers with a plain word has gone through', async () => {
  serve(() => [200, 'OK']);
  await expect(apiPost('/holds', {})).resolves.toBe('OK');
});

test('a refused download fails with its code, and missing parameters stay out of the address', async () => {
  const seen = serve(() => [403, { code: 'FORBIDDEN' }]);
  const params = { q: 'a&b', page: 0, brand: null, size: undefined };
  await expect(downloadFile('/sheet', 'sheet.xlsx', params)).rejects.toMatchObject({ code: 'FORBIDDEN' });
  // Null and undefined are left out, but 0 is a value and stays. The `&` inside `q` is escaped, so
  // it does not begin another parameter.
  expect(seen[0]?.path).toBe('/sheet?q=a%26b&page=0');
});

test('no value leads a request out of its place in the path', () => {
  expect(path`/estimates/${'../../staff?x=1#'}/convert`).toBe('/estimates/..%2F..%2Fstaff%3Fx%3D1%23/convert');
  // `..` has no character that encoding would change, yet a URL resolves it as a step up, so it is
  // refused outright.
  expect(() => path`/estimates/${'..'}/convert`).toThrow('NOT_FOUND');
  // The slash between folder and file stays a separator, and only the parts are encoded.
  expect(buildUploadUrl('photos/a b.jpg')).toBe(`${BASE}/uploads/photos/a%20b.jpg?access_token=asha-access`);
  expect(buildUploadUrl('../backup/files/x')).toBeUndefined();
});

// Only the origin is kept: `http` is put in where no scheme was typed, and path and query fall
// away. An empty text means that no address was given, null that it cannot be one.
test.each([
  [' 192.168.1.10:4320/api/ ', 'http://192.168.1.10:4320'],
  ['HTTPS://shop.example:8443/a/b?c', 'https://shop.example:8443'],
  [' /', ''],
  ['shop server', null],
])('the typed address "%s" means %s', (typed, address) => {
  expect(normaliseServerAddress(typed)).toBe(address);
});
