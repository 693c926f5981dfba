import { useEffect, useEffectEvent } from 'react';
import { isModalOpen } from '#footwear/keyboardWedge.ts';

/** Ctrl+Enter or Command+Enter saves from anywhere on the page, unless a dialog covers it. */
export function useSaveShortcut(save: () => unknown): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isModalOpen()) return;
    event.preventDefault();
    event.stopPropagation();
    save();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener, { capture: true });
    return () => window.removeEventListener('keydown', listener, { capture: true });
  }, []);
}
