import { layerInFront, OPEN_FINDER } from './keyTargets.ts';
import { pressKey } from './pressKey.ts';

/** A second press so soon is for the same dialog. */
const SAME_PRESS_MS = 500;

/**
 * Back closes the dialog in front, or the list that is open in it. It would otherwise take the page away, with all that is typed there. The browser lets
 * itself be stopped only once between two presses on the page, so the address is led back instead, and the router, which
 * begins to listen only when it is first drawn, never hears of it.
 */
export function guardBack(): void {
  // Older browsers do not ask.
  if (!('navigation' in window)) return;
  /** Where the page is, while the address is elsewhere. */
  let place: string | undefined;
  let closedAt = -Infinity;
  navigation.addEventListener('navigate', ({ navigationType, destination, timeStamp }) => {
    const isTraversal = navigationType === 'traverse' && destination.sameDocument;
    if (!isTraversal) place = undefined;
    if (!isTraversal || place) return;
    const layer = layerInFront();
    const isAgain = timeStamp - closedAt < SAME_PRESS_MS;
    if (!layer && !isAgain) return;
    place = navigation.currentEntry?.key;
    if (!layer || isAgain) return;
    closedAt = timeStamp;
    pressKey({ key: 'Escape' }, layer.querySelector(`${OPEN_FINDER} input`) ?? layer);
  });
  const leadBack = (event: Event) => {
    if (!place) return;
    event.stopImmediatePropagation();
    if (navigation.currentEntry?.key === place) place = undefined;
    else void navigation.traverseTo(place).committed?.catch(() => undefined);
  };
  window.addEventListener('popstate', leadBack, { capture: true });
}
