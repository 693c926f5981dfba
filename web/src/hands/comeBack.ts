import { textFieldOf } from './keyTargets.ts';

/**
 * A field of figures selects all that it holds when it gets the cursor. But whoever comes back to one, rather than entering
 * it, goes on typing where they were: this answers what puts the cursor back there.
 */
export function holdPlaceIn(element: Element | null): () => void {
  const field = textFieldOf(element);
  const { selectionStart = null, selectionEnd = null } = field ?? {};
  return () => {
    if (selectionStart !== null) field?.setSelectionRange(selectionStart, selectionEnd);
  };
}
