/**
 * Runs once the press is over that has just moved the cursor away, if it was a press. What a field adds to the page when it
 * is left would otherwise move the button from under the mouse, and the click would be lost.
 */
export function afterPress(act: () => void): void {
  if (document.documentElement.matches(':active'))
    window.addEventListener('mouseup', () => setTimeout(act), { once: true, capture: true });
  else setTimeout(act);
}
