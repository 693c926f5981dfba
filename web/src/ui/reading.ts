import { t } from '#platform/messages.ts';
import { tellBeside } from './toast.ts';

/** Nobody reads a message sooner. */
export const REACTION_MS = 300;
/** Whoever has paused for so long has looked at the screen. */
export const LOOK_MS = 1000;

/** Until then, by the clock of the keys, typing is not for what is on the screen. */
let unreadUntil = 0;
/** From then on, Enter tries again what was refused. */
let enterFrom = 0;
let telling: ReturnType<typeof setTimeout> | undefined;

/** What follows goes no further, until the person has had time to look. */
export function awaitLook(ms = LOOK_MS, enterMs = ms): void {
  const now = new Event('news').timeStamp;
  unreadUntil = now + ms;
  enterFrom = now + enterMs;
}

export function haveLooked(): void {
  unreadUntil = 0;
}

export const isUnread = ({ key, timeStamp: at }: KeyboardEvent): boolean =>
  at < unreadUntil && !(key === 'Enter' && at >= enterFrom);

/** Nobody has looked for as long as they type, nor led anywhere else by a Tab that was dropped. */
export function typeUnread({ key, timeStamp: at }: KeyboardEvent): void {
  unreadUntil = Math.max(unreadUntil, at + LOOK_MS);
  if (key === 'Tab') return;
  enterFrom = unreadUntil;
  tellDropped();
}

/** Unless the next keys make a code of it, which was no typing. */
export function tellDropped(): void {
  clearTimeout(telling);
  telling = setTimeout(() => tellBeside(t('common.typingDropped')), REACTION_MS);
}

export const stopTelling = (): void => clearTimeout(telling);

/** For a key that nothing takes where it was typed. Nor is what follows, such as a Tab, meant for what stands there. */
export function missTyping(): void {
  awaitLook();
  tellDropped();
}
