import { useLayoutEffect } from 'react';
import { layerInFront } from './keyTargets.ts';

/** The dialogs, or `undefined` for the page, that a save which is under way will close, leave or empty. */
const held = new Set<Element | undefined>();

export function isTypingHeld(): boolean {
  const front = layerInFront();
  // A question that started the save has closed by now, and its page is the form.
  return front ? held.has(front) : [...held].some((layer) => !layer?.isConnected);
}

const EVENTS = ['beforeinput', 'keydown', 'keyup', 'mousedown', 'click'] as const;
/** All others leave the field, or ask something of the browser. */
const CHANGING_KEY = /^(.|Enter|Backspace|Delete|Arrow\w+|Home|End|PageUp|PageDown)$/u;
/** Whoever does not want to wait may go. */
const WAY_OUT = 'a, [data-way-out]';

function refuse(event: Event): void {
  if (!isTypingHeld() || !(event.target instanceof Element)) return;
  const form = layerInFront() ?? document.querySelector('main');
  if (!form?.contains(event.target) || event.target.closest(WAY_OUT)) return;
  if (event instanceof KeyboardEvent && (event.ctrlKey || event.metaKey || !CHANGING_KEY.test(event.key))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * Keeps the form in front as it is being saved: what was typed or chosen now would be neither in the record nor kept. A
 * dialog that opens over it, such as the owner's approval, takes its own.
 */
export function useHoldTyping(hold: boolean): void {
  useLayoutEffect(() => {
    if (!hold) return;
    const layer = layerInFront();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    held.add(layer);
    for (const type of EVENTS) document.addEventListener(type, (event) => refuse(event), options);
    return () => {
      held.delete(layer);
      listening.abort();
    };
  }, [hold]);
}
