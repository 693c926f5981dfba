import { textFieldOf } from './keyTargets.ts';
import { goToNextField, nextText } from './pressKey.ts';

/**
 * After a choice in `field`: on to the text that comes next and is empty, unless the choice has brought something that took
 * the cursor. A Tab pressed from habit then leads no further.
 */
export function goOnFrom(field: Element | null): void {
  if (document.activeElement === field && nextText()?.value === '') goToNextField();
  const next = textFieldOf(document.activeElement);
  if (!next || next === field) return;
  const left = new AbortController();
  const stay = (event: Event) => {
    if (event instanceof KeyboardEvent && event.key === 'Tab' && !event.shiftKey) event.preventDefault();
  };
  next.addEventListener('keydown', stay, { once: true, signal: left.signal });
  next.addEventListener('blur', () => left.abort(), { once: true });
}
