import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import { getDesktopBridge } from '#platform/bridge.ts';
import { useSession } from '#platform/session.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { CODE_READ } from '#ui/useCamera.ts';

const DEFAULT_MINUTES = 5;
const LOOK_MS = 2000;
/** Moving the pointer alone is no sign of work. A barcode scanner is, because it types keys, and so is the camera's. */
const ACTIVITY = ['pointerdown', 'keydown', 'wheel', 'touchstart', CODE_READ];

/** As long as an approval can be given. */
const LONGEST_WAIT_MS = 15 * 60_000;

/** How many screens wait for somebody's answer. */
const waits = createStore(() => 0);

/** Stops the quiet time's clock for a person who was told to keep the screen open until somebody answers. */
export function useWaitUnlocked(waiting: boolean): void {
  useEffect(() => {
    if (!waiting) return;
    let counts = true;
    waits.setState((count) => count + 1, true);
    const end = () => {
      if (counts) waits.setState((count) => count - 1, true);
      counts = false;
    };
    const timer = setTimeout(end, LONGEST_WAIT_MS);
    return () => {
      clearTimeout(timer);
      end();
    };
  }, [waiting]);
}

/** Only the server knows the PINs, and the counter must go on billing without it. */
const canUnlock = () => offlineState.getState().online;

/** Locks the session after the shop's quiet time, and at once when Windows locks or sleeps: if its person can open it again. */
export function useAutoLock(hasPin: boolean): void {
  const lock = useSession((session) => session.lock);
  const minutes = useShopOrSnapshot()?.settings.autoLockMinutes ?? DEFAULT_MINUTES;
  const waiting = useStore(waits) > 0;

  useEffect(() => (hasPin ? getDesktopBridge()?.onIdle(() => canUnlock() && lock()) : undefined), [lock, hasPin]);

  useEffect(() => {
    if (minutes <= 0 || !hasPin || waiting) return;
    let quietMs = 0;
    let lookedAt = performance.now();
    function restart() {
      quietMs = 0;
      lookedAt = performance.now();
    }
    // A line that comes and goes only stops this clock, or the counter would stay open for as long as it does.
    const timer = setInterval(() => {
      const now = performance.now();
      if (canUnlock()) quietMs += now - lookedAt;
      lookedAt = now;
      if (canUnlock() && quietMs >= minutes * 60_000) lock();
    }, LOOK_MS);
    // Captured, so that a widget which stops an event cannot hide the activity.
    const options = { passive: true, capture: true };
    for (const event of ACTIVITY) window.addEventListener(event, restart, options);
    return () => {
      clearInterval(timer);
      for (const event of ACTIVITY) window.removeEventListener(event, restart, options);
    };
  }, [lock, minutes, hasPin, waiting]);
}
