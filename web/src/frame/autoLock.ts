import { useEffect } from 'react';
import { getDesktopBridge } from '#platform/bridge.ts';
import { useSession } from '#platform/session.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';

const DEFAULT_MINUTES = 5;
/** Moving the pointer alone is no sign of work. A barcode scanner is, because it types keys. */
const ACTIVITY = ['pointerdown', 'keydown', 'wheel', 'touchstart'];

/** Locks the session after the shop's quiet time, and at once when Windows locks or sleeps. */
export function useAutoLock(): void {
  const lock = useSession((session) => session.lock);
  const minutes = useShopOrSnapshot()?.settings.autoLockMinutes ?? DEFAULT_MINUTES;

  useEffect(() => getDesktopBridge()?.onIdle(lock), [lock]);

  useEffect(() => {
    if (minutes <= 0) return;
    let timer = 0;
    function restart() {
      clearTimeout(timer);
      timer = window.setTimeout(lock, minutes * 60_000);
    }
    // Captured, so that a widget which stops an event cannot hide the activity.
    const options = { passive: true, capture: true };
    for (const event of ACTIVITY) window.addEventListener(event, restart, options);
    restart();
    return () => {
      clearTimeout(timer);
      for (const event of ACTIVITY) window.removeEventListener(event, restart, options);
    };
  }, [lock, minutes]);
}
