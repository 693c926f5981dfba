import { type KeyboardEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { showToast } from './toast.ts';

// A barcode gun is a keyboard. A person may strike two keys at its pace, but not four in a row; a busy machine makes the
// gun itself falter now and then.
const GUN_GAP_MS = 50;
const SIGNS_OF_GUN = 3;
const PAUSE_MS = 400;

const AMOUNT = 'input[inputmode="decimal"]';
const TYPED_FIGURE = `${AMOUNT}, input[type="date"]`;

/** What was typed without a pause. */
interface Burst {
  lastAt: number;
  signs: number;
  /** What the field held before. */
  before: string;
}

/** Past React's own record of the value, so that it reports the change to the field. */
function putBack(field: HTMLInputElement, value: string): void {
  Reflect.set(HTMLInputElement.prototype, 'value', value, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
  field.select();
}

function createScanGuard(onScan: () => void) {
  let burst: Burst | null = null;

  return (event: KeyboardEvent) => {
    const { key, target, timeStamp } = event;
    const isEnter = key === 'Enter';
    // Ctrl+A, and the zeros of a key that is held down, are a person's.
    const byHand = event.repeat || event.ctrlKey || event.metaKey;
    if (byHand || !(isEnter || key.length === 1) || !event.currentTarget.querySelector(AMOUNT)) return;
    const figure = target instanceof HTMLInputElement && target.matches(TYPED_FIGURE) ? target : null;
    // It keeps what a gun types: a reference or a voucher may well be scanned.
    const isText = !figure && (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement);

    const gap = timeStamp - (burst?.lastAt ?? -Infinity);
    if (!burst || gap > PAUSE_MS) burst = { lastAt: timeStamp, signs: 0, before: figure?.value ?? '' };
    const wasScan = burst.signs >= SIGNS_OF_GUN;
    burst.lastAt = timeStamp;
    // An amount has no letters, but one may be a slip, struck together with the key beside it.
    if (figure && /^\p{L}$/u.test(key)) burst.signs += 2;
    else if (gap <= GUN_GAP_MS) burst.signs++;
    const { signs, before } = burst;
    if (isEnter) burst = null;
    if (signs < SIGNS_OF_GUN || (isText && !isEnter)) return;

    event.preventDefault();
    if (isText) return;
    // A focused chip, menu or button acts on Enter by itself.
    event.stopPropagation();
    if (wasScan) return;
    if (figure) putBack(figure, before);
    onScan();
  };
}

/**
 * For the keys of a form. While it asks for an amount, a pair scanned too late must not become one, nor the
 * Enter after it a confirmation.
 */
export function useScanGuard() {
  const t = useT();
  return useState(() => createScanGuard(() => showToast(t('common.scanNotTaken'), 'warning')))[0];
}
