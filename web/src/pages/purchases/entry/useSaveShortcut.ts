import { isModalOpen } from '#hands/keyTargets.ts';
import { useWindowKeys } from '#ui/useWindowKeys.ts';

/** Ctrl+Enter or Command+Enter saves from anywhere on the page, unless a dialog covers it. */
export function useSaveShortcut(save: () => unknown): void {
  useWindowKeys((event) => {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isModalOpen()) return;
    event.preventDefault();
    event.stopPropagation();
    save();
  });
}
