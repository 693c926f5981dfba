import { toLatinDigits } from '@mirvo/domain/text.ts';
import type { InputEvent, KeyboardEvent } from 'react';
import { holdPlaceIn } from './comeBack.ts';

/** Cut here rather than by the field's own limit, so that a pasted "98765 43210" keeps all its digits. */
export const digitsOnly = (typed: string, most: number): string =>
  toLatinDigits(typed).replace(/\D/g, '').slice(0, most);

/** Any one sign that a field has no use for, by its `inputMode`: that of text takes a minus, too. */
const USELESS: Record<string, RegExp> = {
  numeric: /^\P{N}$/u,
  decimal: /^[^\p{N}.%₹]$/u,
  text: /^[^\p{N}.%₹-]$/u,
};
const USELESS_IN_PHONE = /^[^\p{N}+]$/u;

/**
 * A figure is mostly selected when the cursor comes to it. A letter would wipe it and leave nothing in its place: a size
 * of which the books then have no pairs, say.
 */
function refuse(event: KeyboardEvent | InputEvent, sign: string): void {
  const { target } = event;
  if (!(target instanceof HTMLInputElement) || target.selectionStart === target.selectionEnd) return;
  if ((USELESS[target.inputMode] ?? USELESS_IN_PHONE).test(sign)) event.preventDefault();
}

function refuseLetter(event: KeyboardEvent): void {
  if (!event.ctrlKey && !event.metaKey) refuse(event, event.key);
}

/** For a field of figures. The keyboard of a phone names no keys, and has a minus and a comma beside its digits. */
export const FIGURES_ONLY = {
  onKeyDown: refuseLetter,
  onBeforeInput(event: InputEvent) {
    const selectAgain = holdPlaceIn(document.activeElement);
    refuse(event, event.data);
    // There the cursor moves to the end of the figure all the same, and the next digit would be added to it.
    if (event.defaultPrevented) setTimeout(selectAgain);
  },
};
