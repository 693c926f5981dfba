import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { letCursorFollow } from '#hands/cursor.ts';

/**
 * For the input that a choice from a list brings along: as the list closes it gives the cursor back to where it came from,
 * and so takes it from an `autoFocus`. The key that chose goes first, or its letter would be typed here.
 */
export function useCursorAfterList(isNew = true): RefObject<HTMLInputElement | null> {
  const input = useRef<HTMLInputElement>(null);
  const takeCursor = useEffectEvent(() => {
    if (!isNew) return;
    letCursorFollow();
    input.current?.focus();
  });
  useEffect(() => void setTimeout(takeCursor), []);
  return input;
}

/** The same beside a list of few choices: whoever types the name of one in the closed list goes on there. */
export function useCursorAfterChoice(isNew = true): RefObject<HTMLInputElement | null> {
  const [isTyped] = useState(() => document.activeElement?.role === 'combobox');
  return useCursorAfterList(isNew && !isTyped);
}
