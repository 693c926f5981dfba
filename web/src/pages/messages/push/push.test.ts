/*
 * Tests where the push worker leads for a payload, and how push.ts subscribes and unsubscribes.
 * The worker is run as a real script against a stubbed self, while push.ts gets a stubbed browser
 * and a mocked HTTP module. The globals are put back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';
import { disablePush, enablePush, TOPIC_ROUTE } from './push.ts';

vi.mock('#platform/http.ts');
afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * The glob gives loaders, not loaded modules, so the script first runs once targetOf has stubbed
 * self.
 */
const WORKER = import.meta.glob('../../../../public/push-sw.js');
const SCOPE = 'https://shop.example/app/';

/** Runs the worker's script, and answers where the notification of a payload leads. */
async function targetOf(payload: object): Promise<unknown> {
  const showNotification = vi.fn<(title: string, options: { data: { url: string } }) => void>();
  const event = { data: { json: () => payload }, waitUntil: () => undefined };
  // Calls the push listener as soon as the worker registers it, so no event has to be dispatched
  // later. Other listeners are ignored.
  const addEventListener = (type: string, listener: (push: typeof event) => void) => type === 'push' && listener(event);
  vi.stubGlobal('self', {
    location: new URL(SCOPE),
    registration: { scope: SCOPE, showNotification },
    addEventListener,
  });
  // Without this, later rows would get the cached module, whose top-level code does not run again,
  // and no listener would be registered.
  vi.resetModules();
  for (const load of Object.values(WORKER)) await load();
  return showNotification.mock.lastCall?.[1].data.url;
}

// 'constructor' exists on every plain object, so a bare table lookup would find it; it must open
// the default page. A foreign address has to stay behind the hash of the application's own scope.
test.each<readonly [object, string]>([
  ...Object.entries(TOPIC_ROUTE).map(([topic, route]) => [{ topic }, `${SCOPE}#${route}`] as const),
  [{ topic: 'constructor' }, `${SCOPE}#/notifications`],
  [{ data: { url: 'invoices/7' } }, `${SCOPE}#/invoices/7`],
  [{ data: { url: `${SCOPE}#/audit` } }, `${SCOPE}#/audit`],
  [{ data: { url: 'https://evil.example/#x' } }, `${SCOPE}#/https://evil.example/#x`],
])('the alert %j opens %s', async (payload, url) => {
  expect(await targetOf(payload)).toBe(url);
});

function browserWith(pushManager: object) {
  const registration = Promise.resolve({ pushManager });
  vi.stubGlobal('isSecureContext', true);
  vi.stubGlobal('PushManager', {});
  vi.stubGlobal('Notification', { permission: 'granted' });
  vi.stubGlobal('navigator', { serviceWorker: { ready: registration, getRegistration: () => registration } });
}

test('turning on replaces a subscription made with another key', async () => {
  const old = { options: { applicationServerKey: Uint8Array.of(9).buffer }, unsubscribe: vi.fn(async () => true) };
  const made = { endpoint: 'new', keys: { p256dh: 'p', auth: 'a' } };
  const subscribe = vi.fn(async () => ({ toJSON: () => made }));
  browserWith({ getSubscription: async () => old, subscribe });
  // 'BP_-' holds both characters that keyBytes must replace. It becomes 'BP/+', which decodes to
  // the bytes 4, 255, 254 expected below, unlike the old key's single 9.
  vi.mocked(apiGet).mockResolvedValue({ publicKey: 'BP_-' });

  await enablePush(['APPROVAL', 'SECURITY'], ['APPROVAL', 'SECURITY']);
  expect(old.unsubscribe).toHaveBeenCalled();
  expect(subscribe).toHaveBeenCalledWith({ userVisibleOnly: true, applicationServerKey: Uint8Array.of(4, 255, 254) });
  expect(apiPost).toHaveBeenCalledWith('/push/subscribe', { ...made, topics: null });
});

test('turning off fails only when neither the server nor the browser let go', async () => {
  // The first call is let go by the browser and passes although the server refuses. In the second
  // both fail, and the server's error is the one thrown, not 'busy'.
  const unsubscribe = vi.fn().mockResolvedValueOnce(true).mockRejectedValueOnce(new Error('busy'));
  browserWith({ getSubscription: async () => ({ endpoint: 'e', unsubscribe }) });
  vi.mocked(apiDelete).mockRejectedValue(new ApiError('NETWORK', 0));
  await disablePush();
  await expect(disablePush()).rejects.toMatchObject({ code: 'NETWORK' });
});
