import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';

/**
 * For the input that a choice from a list brings along: as the list closes it gives the cursor back to where it came from,
 * and so takes it from an `autoFocus`.
 */
export function useCursorAfterList(isNew = true): RefObject<HTMLInputElement | null> {
  const input = useRef<HTMLInputElement>(null);
  const takeCursor = useEffectEvent(() => isNew && input.current?.focus());
  useEffect(() => void takeCursor(), []);
  return input;
}
