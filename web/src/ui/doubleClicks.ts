/** As long as Windows lets one last. Whoever goes on pressing after that means it. */
const DOUBLE_CLICK_MS = 500;

const hasGone = (button: Element) =>
  !button.isConnected || !button.checkVisibility() || button.closest('[aria-hidden=true]') !== null;

/**
 * Both halves of a double click are meant for one button. By the second, a quick answer may have put the next step's
 * button in its place, or a dialog over it.
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null;
  let pressedAt = 0;
  function guard(event: MouseEvent) {
    const button = event.target instanceof Element ? event.target.closest('button, a') : null;
    const isSecondHalf = event.detail > 1 && event.timeStamp - pressedAt < DOUBLE_CLICK_MS;
    if (isSecondHalf && button && pressed && button !== pressed && hasGone(pressed)) {
      event.preventDefault();
      event.stopPropagation();
    } else {
      pressed = button;
      pressedAt = event.timeStamp;
    }
  }
  window.addEventListener('click', guard, { capture: true });
}
