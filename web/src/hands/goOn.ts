import { letCursorFollow } from './cursor.ts';
import { textFieldOf } from './keyTargets.ts';
import { goToNextField, nextText } from './pressKey.ts';
import { keyClock, LOOK_MS } from './unread.ts';

/**
 * After a choice in `field`: on to `to` or else to the text that comes next and is empty, unless the choice has brought
 * something that took the cursor. A Tab pressed from habit then leads no further.
 */
export function goOnFrom(field: Element | null, to?: HTMLElement | null): void {
  if (document.activeElement === field) {
    if (to) to.focus();
    else if (nextText()?.value === '') goToNextField();
  }
  const next = textFieldOf(document.activeElement);
  if (!next || next === field) return;
  // The person has not gone there themselves, so a scan is not for that field.
  letCursorFollow();
  const wentAt = keyClock();
  const stay = (event: Event) => {
    const isHabit = event instanceof KeyboardEvent && event.key === 'Tab' && !event.shiftKey;
    if (isHabit && event.timeStamp - wentAt < LOOK_MS) event.preventDefault();
  };
  next.addEventListener('keydown', stay, { once: true });
}
