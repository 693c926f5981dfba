// Loaded by the service worker: shows the owner's alerts, and opens their page on a tap.

const PRODUCT = 'Mirvo';
const ICON = 'icon-192.png';
const URGENT_TOPICS = ['SECURITY', 'APPROVAL'];

// The same table as in src/pages/messages/push/push.ts.
const TOPIC_ROUTE = new Map([
  ['APPROVAL', '/approvals'],
  ['BIG_SALE', '/invoices'],
  ['BILL_CANCELLED', '/invoices'],
  ['LOGIN_OUTSIDE_HOURS', '/audit'],
  ['DAY_CLOSE', '/day-close'],
  ['SECURITY', '/notifications'],
]);

function payloadOf(data) {
  try {
    return data?.json() ?? {};
  } catch {
    return { title: PRODUCT, body: data.text() };
  }
}

/** The address when it is a whole one of this application's origin, and not just a route. */
function ownAddress(target) {
  try {
    const url = new URL(target, self.registration.scope);
    return url.origin === self.location.origin && (url.hash || target.startsWith('http')) ? url.href : null;
  } catch {
    return null;
  }
}

/** An alert never leads out of the application: a foreign address becomes a route inside it. */
function targetUrl({ data, topic }) {
  const target = (typeof data?.url === 'string' && data.url) || TOPIC_ROUTE.get(topic) || '/notifications';
  return ownAddress(target) ?? `${self.registration.scope}#${target.startsWith('/') ? '' : '/'}${target}`;
}

async function openWindowAt(url) {
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const open = windows.find((client) => client.url.startsWith(self.registration.scope));
  if (!open) return self.clients.openWindow(url);
  await open.focus().catch(() => undefined);
  try {
    await open.navigate(url);
  } catch {
    // Only a window that this worker controls can be navigated by it.
    open.postMessage({ type: 'mirvo.navigate', url });
  }
}

self.addEventListener('push', (event) => {
  const payload = payloadOf(event.data);
  event.waitUntil(
    self.registration.showNotification(payload.title || PRODUCT, {
      body: payload.body ?? '',
      icon: ICON,
      badge: ICON,
      tag: payload.id ?? undefined,
      renotify: false,
      requireInteraction: URGENT_TOPICS.includes(payload.topic),
      data: { url: targetUrl(payload), id: payload.id ?? null, topic: payload.topic ?? null },
    }),
  );
});

self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openWindowAt(event.notification.data?.url || self.registration.scope));
});
