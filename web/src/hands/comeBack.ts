import { textFieldOf } from './keyTargets.ts';

/**
 * Many fields select all that they hold when they get the cursor. But whoever comes back to one, rather than entering it,
 * goes on typing where they were: this answers what puts the cursor back there.
 */
export function holdPlaceIn(element: Element | null): () => void {
  const field = textFieldOf(element);
  const { selectionStart = null, selectionEnd = null } = field ?? {};
  return () => {
    if (selectionStart !== null) field?.setSelectionRange(selectionStart, selectionEnd);
  };
}

/** From a calculator, say, or from the message that names the amount. */
export function guardComingBack(): void {
  // The window hears of it before its field does.
  window.addEventListener('focus', () =>
    window.addEventListener('focusin', holdPlaceIn(document.activeElement), { once: true }),
  );
}
