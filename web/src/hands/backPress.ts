import { layerInFront, OPEN_FINDER } from './keyTargets.ts';
import { pressKey } from './pressKey.ts';

/** A second press so soon is for the same dialog. */
const SAME_PRESS_MS = 500;

/** Closes the list that is open in front, or the dialog there, or else goes back a step of the page. */
export function wayBack(): (() => void) | undefined {
  const layer = layerInFront();
  const open = (layer ?? document).querySelector(`${OPEN_FINDER} input`) ?? layer;
  // The lock hides the page.
  if (open?.checkVisibility()) return () => pressKey({ key: 'Escape' }, open);
  const button = document.querySelector<HTMLElement>('[data-steps-back]');
  return button?.checkVisibility() ? () => button.click() : undefined;
}

/**
 * Back would take the page away, with all that is typed there, while something lies in front of it. The browser lets itself
 * be stopped only once between two presses on the page, so the address is led back instead, and the router, which begins to
 * listen only when it is first drawn, never hears of it.
 */
export function guardBack(): void {
  // Older browsers do not ask.
  if (!('navigation' in window)) return;
  /** Where the page is, while the address is elsewhere. */
  let place: string | undefined;
  /** Waits until the address is back: a step that changes it before that breaks Chrome 109 down. */
  let goBack: (() => void) | undefined;
  let wentBackAt = -Infinity;
  navigation.addEventListener('navigate', ({ navigationType, destination, timeStamp }) => {
    const isTraversal = navigationType === 'traverse' && destination.sameDocument;
    if (!isTraversal) place = undefined;
    if (!isTraversal || place) return;
    const isAgain = timeStamp - wentBackAt < SAME_PRESS_MS;
    goBack = isAgain ? undefined : wayBack();
    if (!goBack && !isAgain) return;
    place = navigation.currentEntry?.key;
    if (goBack) wentBackAt = timeStamp;
  });
  const leadBack = (event: Event) => {
    if (!place) return;
    event.stopImmediatePropagation();
    if (navigation.currentEntry?.key !== place) {
      void navigation.traverseTo(place).committed?.catch(() => undefined);
      return;
    }
    place = undefined;
    goBack?.();
  };
  window.addEventListener('popstate', leadBack, { capture: true });

  /** What lies before the app can't be held back, so an entry of its own must. Back passes one that no press has led to. */
  function standInFront(): void {
    const before = navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1];
    if (!before?.sameDocument) history.pushState(history.state, '');
  }
  window.addEventListener('click', standInFront, { capture: true });
}
