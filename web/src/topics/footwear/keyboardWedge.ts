import { useEffect, useEffectEvent } from 'react';

// A barcode gun is a keyboard that types faster than any person and ends with Enter or Tab.
const MAX_KEY_GAP_MS = 50;
const MAX_END_GAP_MS = 100;
const MIN_CODE_LENGTH = 4;

export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLInputElement ||
  target instanceof HTMLTextAreaElement ||
  target instanceof HTMLSelectElement ||
  (target instanceof HTMLElement && target.isContentEditable);

/** Whether a dialog, menu, popover or drawer covers the page. */
export const isModalOpen = (): boolean => document.querySelector('.MuiModal-root:not(.MuiModal-hidden)') !== null;

/** Hands over each code that a gun types while no field has the cursor. Answers the function that stops listening. */
export function listenKeyboardWedge(onCode: (code: string) => void): () => void {
  let buffer = '';
  let lastKeyAt = 0;

  function onKeyDown(event: KeyboardEvent) {
    if (isTypingTarget(document.activeElement) || isModalOpen()) return;
    // The key's own time, so that a page busy drawing the last scan does not stretch the gaps of this one.
    const gap = event.timeStamp - lastKeyAt;
    if (event.key === 'Enter' || event.key === 'Tab') {
      const code = buffer;
      buffer = '';
      if (gap >= MAX_END_GAP_MS || code.length < MIN_CODE_LENGTH) return;
      event.preventDefault();
      // A focused list row or chip acts on Enter by itself.
      event.stopPropagation();
      onCode(code.trim());
    } else if (event.key.length === 1) {
      buffer = (gap > MAX_KEY_GAP_MS ? '' : buffer) + event.key;
      lastKeyAt = event.timeStamp;
    }
  }

  window.addEventListener('keydown', onKeyDown, { capture: true });
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true });
}

export function useListenKeyboardWedge(onCode: (code: string) => unknown, enabled = true): void {
  const deliver = useEffectEvent(onCode);
  useEffect(() => (enabled ? listenKeyboardWedge((code) => deliver(code)) : undefined), [enabled]);
}
