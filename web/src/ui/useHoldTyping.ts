import { useEffect } from 'react';
import { layerInFront } from './keyTargets.ts';

/** The dialogs, or `undefined` for the page, that a save which is under way will close, leave or empty. */
const held = new Set<Element | undefined>();

export const isTypingHeld = (): boolean => held.has(layerInFront());

/**
 * Keeps the form in front from taking any typing, which would be neither in what is being saved nor kept. A dialog that
 * opens over it, such as the owner's approval, takes its own.
 */
export function useHoldTyping(hold: boolean): void {
  useEffect(() => {
    if (!hold) return;
    const layer = layerInFront();
    const refuse = (event: Event) => isTypingHeld() && event.preventDefault();
    held.add(layer);
    document.addEventListener('beforeinput', refuse, true);
    return () => {
      held.delete(layer);
      document.removeEventListener('beforeinput', refuse, true);
    };
  }, [hold]);
}
