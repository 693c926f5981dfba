import { sessionStore } from '#platform/session.ts';
import { textFieldOf, takesSigns } from './keyTargets.ts';
import { holdPress, isRepeated, notePointer } from './presses.ts';
import { isOwnPress } from './pressKey.ts';
import { endEntry, noteRelease, watchForScan } from './scans.ts';
import { holdTyping, isStopped, isWayOut, keepTyped, letGo, retype, stop } from './typeAhead.ts';
import { canHaveRead, keyClock, stopTelling, tellDropped, tellUnused } from './unread.ts';
import { awaitedInFront, beginWait } from './waits.ts';

let lastKey: KeyboardEvent | undefined;

/** Whoever goes on pressing Enter has read nothing. */
export const isPressingEnter = (): boolean => lastKey?.key === 'Enter' && !canHaveRead(lastKey.timeStamp, keyClock());

/** Every key passes here first: it may be of a scan, for something that has yet to come, or pressed once too often. */
function hearKey(event: KeyboardEvent): void {
  // The browser announces a field that it fills in by a key without a name.
  if (!event.key || isOwnPress()) return;
  lastKey = event;
  watchForScan(event);
  if (!isStopped(event) && (holdTyping(event) || isRepeated(event))) stop(event);
}

function hearRelease(event: KeyboardEvent): void {
  if (isOwnPress()) return;
  noteRelease(event);
  // A chip is pressed when the space bar is let go, and must not be when its press went no further.
  if (lastKey && lastKey.code === event.code && isStopped(lastKey)) stop(event);
}

/** Nothing has taken that letter or digit, such as at the choice of a size. It may be for what is being loaded. */
function hearUnused(event: KeyboardEvent): void {
  const { key, target, ctrlKey, metaKey, altKey } = event;
  if (!/^\S$/u.test(key) || ctrlKey || metaKey || altKey || takesSigns(target) || isOwnPress()) return;
  // Any key wakes the screen of a locked counter.
  if (sessionStore.getState().locked) return;
  // Once the page's own listeners have had it.
  setTimeout(() => {
    if (event.defaultPrevented || isStopped(event) || textFieldOf(document.activeElement)) return;
    if (awaitedInFront().has('content')) return keepTyped(event);
    tellUnused();
  });
}

/** The keyboard of a phone types without keys, and pasting needs none: that waits for nothing, but a save would lose it. */
function hearText(event: InputEvent): void {
  if (isOwnPress() || isWayOut(event.target) || !awaitedInFront().has('save')) return;
  stop(event);
  tellDropped();
}

function hearPress(event: MouseEvent): void {
  if (event.type === 'mousedown') endEntry();
  if (holdPress(event)) stop(event);
}

/** Hears all that the hands do, before the page does. */
export function listenToHands(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const options = { capture: true, signal };
  window.addEventListener('keydown', hearKey, options);
  window.addEventListener('keyup', hearRelease, options);
  window.addEventListener('keydown', hearUnused, { signal });
  window.addEventListener('beforeinput', hearText, options);
  window.addEventListener('pointerdown', notePointer, options);
  for (const type of ['mousedown', 'mouseup', 'click'] as const) window.addEventListener(type, hearPress, options);
  window.addEventListener('popstate', letGo, options);
  signal.addEventListener('abort', stopTelling);
  return () => listening.abort();
}

/** What is typed or scanned as the page starts is for its first screen. Answers the function that says that this is there. */
export function awaitFirstScreen(): () => void {
  const endWait = beginWait('start');
  return () => {
    endWait();
    void retype();
  };
}
