import { type RefObject, useEffect, useRef, useState } from 'react';
import { goToNextText } from '#hands/pressKey.ts';

/**
 * For a picker whose dialog adds the record that it lacks: what is typed next is for the field after it, or for `goOnTo`. Answers with the
 * picker's `ref`, and with what to call once a record is added.
 */
export function useCursorAfterAdding(
  goOnTo?: RefObject<HTMLElement | null>,
): [RefObject<HTMLDivElement | null>, () => void] {
  const picker = useRef<HTMLDivElement>(null);
  const [added, setAdded] = useState(0);
  /** The cursor goes on once, and not again after the lock. */
  const followed = useRef(0);
  useEffect(() => {
    if (followed.current === added) return;
    followed.current = added;
    if (goOnTo?.current) return goOnTo.current.focus();
    picker.current?.querySelector('input')?.focus();
    goToNextText();
  }, [added, goOnTo]);
  return [picker, () => setAdded(added + 1)];
}
