export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLInputElement ||
  target instanceof HTMLTextAreaElement ||
  target instanceof HTMLSelectElement ||
  (target instanceof HTMLElement && target.isContentEditable);

/** The dialog, menu, popover or drawer that covers everything else. The lock hides those of the page behind it. */
export const layerInFront = (): Element | undefined =>
  [...document.querySelectorAll('.MuiModal-root:not(.MuiModal-hidden)')].findLast((layer) => layer.checkVisibility());

export const isModalOpen = (): boolean => layerInFront() !== undefined;

/** The dialog, menu, popover or drawer that holds it, if any. */
export const layerOf = (target: EventTarget | null): Element | null =>
  target instanceof Element ? target.closest('.MuiModal-root') : null;
