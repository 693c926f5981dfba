import { t } from '#platform/messages.ts';
import { tellBeside } from '#platform/toast.ts';
import { awaitedInFront } from './awaited.ts';
import { textFieldOf } from './keyTargets.ts';

/** Nobody reads a message sooner. */
export const REACTION_MS = 300;
/** Whoever has paused for so long has looked at the screen. */
export const LOOK_MS = 1000;

/** Until then, by the clock of the keys, what is typed is not for what is on the screen. */
let unreadUntil = 0;
/** Until then, nor is a key that asks for something, such as Enter or F9. */
let unseenUntil = 0;
let droppedAt = 0;
/** When the person last went on after a pause that was long enough for a look. */
let resumedAt = 0;
let typedAt = -Infinity;
let telling: ReturnType<typeof setTimeout> | undefined;

/** What follows goes no further, until the person has had time to look. */
export function awaitLook(ms = LOOK_MS, unseenMs = ms): void {
  const now = new Event('news').timeStamp;
  unreadUntil = now + ms;
  unseenUntil = now + unseenMs;
}

/** For all that the hands do. Whoever goes on pressing F9 has seen that it opens nothing, but not whoever types. */
export function noteHands(isTyping: boolean, at = performance.now()): void {
  if (at - typedAt > LOOK_MS) resumedAt = at;
  if (isTyping) typedAt = at;
}

/** Whether that is news to whoever went on at `resumed`. */
export const isNews = (time: number, resumed: number): boolean => resumed - time < LOOK_MS;
export const lastResumed = (): number => resumedAt;

export function haveLooked(): void {
  unreadUntil = 0;
}

type Typed = Pick<KeyboardEvent, 'key' | 'target' | 'timeStamp'>;

export function isUnread(event: Typed): boolean {
  const isTyped = event.key.length === 1 && (event.key !== ' ' || textFieldOf(event.target) !== null);
  return event.timeStamp < (isTyped ? unreadUntil : Math.min(unreadUntil, unseenUntil));
}

/** Nobody has looked for as long as they type, nor been led anywhere by a Tab or F9 that was dropped. */
export function typeUnread({ key, timeStamp: at }: Typed): void {
  unreadUntil = Math.max(unreadUntil, at + LOOK_MS);
  // Whoever goes on pressing F9 waits for what that opens.
  if (key.length === 1) unseenUntil = unreadUntil;
  if (key !== 'Tab') tellDropped();
}

/** Unless the next keys make a code of it, which was no typing. */
export function tellDropped(): void {
  droppedAt = performance.now();
  clearTimeout(telling);
  telling = setTimeout(tellOnceSaved, REACTION_MS);
}

/** The news of a save that is under way would take the place of this. */
function tellOnceSaved(): void {
  if (awaitedInFront().has('save')) setTimeout(tellOnceSaved, REACTION_MS);
  else tellBeside(t('common.typingDropped'));
}

export const hasDroppedSince = (time: number): boolean => droppedAt >= time;

export const stopTelling = (): void => clearTimeout(telling);

/** For a key that nothing takes where it was typed. Nor is what follows, such as a Tab, meant for what stands there. */
export function missTyping(): void {
  awaitLook();
  tellDropped();
}
