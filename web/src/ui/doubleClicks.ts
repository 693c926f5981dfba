const hasGone = (button: Element) =>
  !button.isConnected || !button.checkVisibility() || button.closest('[aria-hidden=true]') !== null;

/**
 * Both halves of a double click are meant for one button. By the second, a quick answer may have put the next step's
 * button in its place, or a dialog over it.
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null;
  function guard(event: MouseEvent) {
    const button = event.target instanceof Element ? event.target.closest('button, a') : null;
    if (event.detail > 1 && button && pressed && button !== pressed && hasGone(pressed)) {
      event.preventDefault();
      event.stopPropagation();
    } else {
      pressed = button;
    }
  }
  window.addEventListener('click', guard, { capture: true });
}
