import { isModalOpen, isTypingTarget } from '#hands/keyTargets.ts';
import { useWindowKeys } from '#ui/useWindowKeys.ts';

const actsOnEnter = (target: EventTarget | null) =>
  isTypingTarget(target) ||
  (target instanceof Element && target.closest('button, a, [role="button"], [role="radio"]') !== null);

/** F9 confirms, Escape goes back and Enter goes on, unless a dialog has the keys, or a list of suggestions the last two. */
export function useDeskKeys(actions: Record<'confirm' | 'back' | 'next', () => void>): void {
  useWindowKeys((event) => {
    if (isModalOpen() || (event.key !== 'F9' && document.querySelector('.MuiAutocomplete-popper'))) return;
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
}
