import { t } from '#platform/messages.ts';
import { tellBeside } from '#platform/toast.ts';
import { awaitedInFront } from './waits.ts';

/** Nobody reads a message sooner. */
const REACTION_MS = 300;
/** Whoever types on sooner has not looked up. */
export const LOOK_MS = 1000;

/** When something has come up that must be read first, and when typing was last dropped for it, by the clock of the keys. */
let newsAt = -Infinity;
let droppedAt = -Infinity;
let telling: ReturnType<typeof setTimeout> | undefined;

export const keyClock = (): number => new Event('now').timeStamp;

/** Whether somebody who pressed a key at `pressedAt` can have read what came up at `shownAt`. */
export const canHaveRead = (shownAt: number, pressedAt: number): boolean => pressedAt - shownAt >= REACTION_MS;

/** `hasTyped`: for another outcome, which has just been dropped. */
export function awaitLook(hasTyped = false): void {
  newsAt = keyClock();
  if (hasTyped) droppedAt = newsAt;
}

export function haveLooked(): void {
  newsAt = droppedAt = -Infinity;
}

/** Answers whether that key is for another outcome than what shows. A short pause is enough for Enter or F9 once more. */
export function isUnread({ key, timeStamp: at }: KeyboardEvent): boolean {
  const isTyped = key.length === 1 || key === 'Tab';
  if (canHaveRead(newsAt, at) && at - droppedAt >= (isTyped ? LOOK_MS : REACTION_MS)) return false;
  if (!isTyped) return true;
  droppedAt = at;
  tellDropped();
  return true;
}

/** Unless the next keys make a code of it, which was no typing. The news of a save would take the place of this. */
export function tellDropped(): void {
  clearTimeout(telling);
  telling = setTimeout(() => {
    if (awaitedInFront().has('save')) tellDropped();
    else tellBeside(t('common.typingDropped'));
  }, REACTION_MS);
}

/** Nothing has taken a key. Nor is what follows, such as a Tab, meant for what stands there. */
export function tellUnused(): void {
  awaitLook(true);
  tellDropped();
}

export const stopTelling = (): void => clearTimeout(telling);
