import { useEffect } from 'react';

/**
 * Keeps the form in front from taking any typing, which would be neither in what is being saved nor kept. Dialogs that
 * open over it, such as the owner's approval, take theirs.
 */
export function useHoldTyping(held: boolean): void {
  useEffect(() => {
    if (!held) return;
    const dialogOf = (field: EventTarget | null) => field instanceof Element && field.closest('[role=dialog]');
    const ownDialog = [...document.querySelectorAll('[role=dialog]')].at(-1) ?? null;
    const refuse = (event: Event) => {
      if (dialogOf(event.target) === ownDialog) event.preventDefault();
    };
    document.addEventListener('beforeinput', refuse, true);
    return () => document.removeEventListener('beforeinput', refuse, true);
  }, [held]);
}
