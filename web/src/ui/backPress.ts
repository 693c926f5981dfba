import { layerInFront } from './keyTargets.ts';
import { pressKey } from './pressKey.ts';

/** Back closes the dialog in front. It would otherwise take the page away, with all that is typed there. */
export function guardBack(): void {
  // Older browsers do not ask.
  if (!('navigation' in window)) return;
  navigation.addEventListener('navigate', (event) => {
    const layer = layerInFront();
    if (event.navigationType !== 'traverse' || !event.cancelable || !layer) return;
    event.preventDefault();
    pressKey({ key: 'Escape' }, layer);
  });
}
