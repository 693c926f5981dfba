import type { KeyboardEvent } from 'react';

/** The zeros of Hindi, Bengali, Tamil and Malayalam keyboards end in a hexadecimal 6, and the other digits follow. */
export const toLatinDigits = (typed: string): string =>
  typed.replace(/[०-९০-৯௦-௯൦-൯]/g, (digit) => String((digit.charCodeAt(0) & 15) - 6));

/** Cut here rather than by the field's own limit, so that a pasted "98765 43210" keeps all its digits. */
export const digitsOnly = (typed: string, most: number): string =>
  toLatinDigits(typed).replace(/\D/g, '').slice(0, most);

/** Any one sign but a digit, a point, or one such as ₹, + and %. */
const NO_FIGURE = /^[^\p{N}\p{S}.%]$/u;

/**
 * A figure is mostly selected when the cursor comes to it. A letter would wipe it and leave nothing in its place: a size
 * of which the books then have no pairs, say.
 */
export function refuseLetter(event: KeyboardEvent): void {
  const { key, target } = event;
  if (!NO_FIGURE.test(key) || event.ctrlKey || event.metaKey || !(target instanceof HTMLInputElement)) return;
  if (target.selectionStart !== target.selectionEnd) event.preventDefault();
}
