import { isDesktop } from './bridge.ts';
import { isRecord } from './record.ts';

const CHECK_GAP_MS = 60_000;
const CHECK_EVERY_MS = 1_800_000;

const ignore = () => undefined;

/** A newer version takes over only as the page starts, never in the middle of a bill. */
async function register(workers: ServiceWorkerContainer): Promise<void> {
  const { waiting } = await workers.register('./sw.js');
  if (!waiting || !workers.controller) return;
  workers.addEventListener('controllerchange', () => location.reload(), { once: true });
  waiting.postMessage({ type: 'SKIP_WAITING' });
}

/** A tapped notification asks for its page this way when the worker cannot take the window there itself. */
function followWorker({ data }: MessageEvent<unknown>): void {
  if (!isRecord(data) || data.type !== 'mirvo.navigate' || typeof data.url !== 'string') return;
  location.hash = new URL(data.url, location.href).hash;
}

/** Registers the worker that lets the web application open without a network, and keeps looking for a newer one. */
export function startServiceWorker(): void {
  if (!('serviceWorker' in navigator) || isDesktop()) return;
  const workers = navigator.serviceWorker;
  if (import.meta.env.PROD) window.addEventListener('load', () => void register(workers).catch(ignore));

  workers.addEventListener('message', followWorker);

  let lastCheck = 0;
  function checkForUpdate(): void {
    if (Date.now() - lastCheck < CHECK_GAP_MS) return;
    lastCheck = Date.now();
    workers
      .getRegistration()
      .then((registration) => registration?.update())
      .catch(ignore);
  }

  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') checkForUpdate();
  });
  window.addEventListener('focus', checkForUpdate);
  setInterval(checkForUpdate, CHECK_EVERY_MS);
}
