/*
 * Wraps the browser's push interface and the server's subscription calls. Enabling runs in a fixed
 * order: support, permission, server key, service worker, browser subscription, then the server.
 * Disabling goes to the server first and then to the browser. Failures of the device are thrown as
 * ApiError, so callers can handle them like those of the server.
 */
import type { OwnerPushSubscription, PushServerKey } from '@mirvo/domain/api/push.ts';
import { PUSH_TOPICS, type PushTopic } from '@mirvo/domain/push.ts';
import { ApiError } from '#platform/apiError.ts';
import { isDesktop } from '#platform/bridge.ts';
import { isIos, isIosHomeScreenApp, matchesMedia } from '#platform/device.ts';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';

export const PUSH_PAGE_SIZE = 30;

/** The page that an alert opens. `public/push-sw.js` holds the same table. */
export const TOPIC_ROUTE: Record<PushTopic, string> = {
  APPROVAL: '/approvals',
  BIG_SALE: '/invoices',
  BILL_CANCELLED: '/invoices',
  LOGIN_OUTSIDE_HOURS: '/audit',
  DAY_CLOSE: '/day-close',
  SECURITY: '/notifications',
};

/** A failure of this device, worded like one of the server. */
const codedError = (code: string) => new ApiError(code, 0);

export function isPushSupported(): boolean {
  return (
    !isDesktop() &&
    isSecureContext &&
    'serviceWorker' in navigator &&
    'PushManager' in window &&
    'Notification' in window
  );
}

/** There, push works only once the application is on the home screen. */
export const isIosBrowserTab = () => isIos() && !isIosHomeScreenApp() && !matchesMedia('(display-mode: standalone)');

const fetchServerKey = () => apiGet<PushServerKey>('/push/public-key');

/**
 * Filtering PUSH_TOPICS keeps its order and drops names this client does not know. If nothing is
 * left, the whole list is offered.
 */
export async function fetchPushTopics(): Promise<readonly PushTopic[]> {
  const { topics } = await fetchServerKey();
  const offered = PUSH_TOPICS.filter((topic) => topics?.includes(topic));
  return offered.length > 0 ? offered : PUSH_TOPICS;
}

/**
 * The browser's ready promise stays pending while there is no active worker, so the timer is what
 * ends the wait.
 */
function waitForServiceWorker(timeoutMs = 10_000): Promise<ServiceWorkerRegistration> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(codedError('PUSH_NO_SERVICE_WORKER')), timeoutMs);
    navigator.serviceWorker.ready.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/**
 * Uses getRegistration rather than ready, so that a browser without a worker gets null at once
 * instead of waiting.
 */
export async function getPushSubscription(): Promise<PushSubscription | null> {
  const registration = isPushSupported() ? await navigator.serviceWorker.getRegistration() : undefined;
  return registration?.pushManager.getSubscription() ?? null;
}

/**
 * The atob function knows only the standard alphabet, so the URL-safe characters are swapped
 * first.
 */
function keyBytes(base64Url: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(atob(base64Url.replaceAll('-', '+').replaceAll('_', '/')), (byte) => byte.charCodeAt(0));
}

/**
 * Compares the bytes as joined text, such as '4,255,254'. A subscription without a key counts as
 * different.
 */
function sameServerKey({ options: { applicationServerKey } }: PushSubscription, key: Uint8Array): boolean {
  return applicationServerKey !== null && new Uint8Array(applicationServerKey).join() === key.join();
}

async function subscribe(
  { pushManager }: ServiceWorkerRegistration,
  key: Uint8Array<ArrayBuffer>,
): Promise<PushSubscription> {
  const current = await pushManager.getSubscription();
  if (current && sameServerKey(current, key)) return current;
  // A browser refuses a new key while a subscription with another one exists, so the old one goes
  // first. A failure here is passed over, since subscribe then reports it.
  await current?.unsubscribe().catch(() => false);
  return pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: key }).catch(() => {
    throw codedError('PUSH_SUBSCRIBE_FAILED');
  });
}

export async function enablePush(
  chosen: readonly PushTopic[],
  offered: readonly PushTopic[] = PUSH_TOPICS,
): Promise<void> {
  if (!isPushSupported()) throw codedError('PUSH_UNSUPPORTED');
  if (Notification.permission !== 'granted' && (await Notification.requestPermission()) !== 'granted')
    throw codedError('PUSH_DENIED');
  const key = keyBytes((await fetchServerKey()).publicKey);
  const { endpoint, keys: { p256dh, auth } = {} } = (await subscribe(await waitForServiceWorker(), key)).toJSON();
  if (!endpoint || !p256dh || !auth) throw codedError('PUSH_SUBSCRIBE_FAILED');
  // Null stands for every offered topic. With APPROVAL and SECURITY offered, choosing both sends
  // null, and choosing one sends a list of that one.
  const topics = offered.every((topic) => chosen.includes(topic)) ? null : [...chosen];
  await apiPost('/push/subscribe', { endpoint, keys: { p256dh, auth }, topics } satisfies OwnerPushSubscription);
}

/** Either step stops the alerts, so it fails only when both do. */
export async function disablePush(): Promise<void> {
  const subscription = await getPushSubscription();
  if (!subscription) return;
  // Settling instead of throwing keeps the server's failure for later, so the browser's own step
  // still runs.
  const [onServer] = await Promise.allSettled([apiDelete('/push/subscribe', { endpoint: subscription.endpoint })]);
  const unsubscribed = await subscription.unsubscribe().catch(() => false);
  if (onServer.status === 'rejected' && !unsubscribed) throw onServer.reason;
}
