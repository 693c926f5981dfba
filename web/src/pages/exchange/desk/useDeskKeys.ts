import { useEffect, useEffectEvent } from 'react';
import { isModalOpen, isTypingTarget } from '#footwear/keyboardWedge.ts';

const actsOnEnter = (target: EventTarget | null) =>
  isTypingTarget(target) ||
  (target instanceof Element && target.closest('button, a, [role="button"], [role="radio"]') !== null);

/** F9 confirms, Escape goes back and Enter goes on, unless a dialog or a list of suggestions has the keys. */
export function useDeskKeys(actions: Record<'confirm' | 'back' | 'next', () => void>): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (isModalOpen() || document.querySelector('.MuiAutocomplete-popper')) return;
    const byKey: Record<string, (() => void) | false> = {
      F9: actions.confirm,
      Escape: actions.back,
      Enter: !actsOnEnter(event.target) && actions.next,
    };
    const action = byKey[event.key];
    if (!action) return;
    event.preventDefault();
    action();
  });

  // Captured, so that a list which this very key is about to close still counts as open.
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener, { capture: true });
    return () => window.removeEventListener('keydown', listener, { capture: true });
  }, []);
}
