import { awaitedInFront } from './awaited.ts';
import { layerInFront, layerOf, textFieldOf } from './keyTargets.ts';
import { type MousePress, notePress, pressAgain } from './pressKey.ts';
import { awaitLook, haveLooked, noteHands } from './reading.ts';
import { isAnythingMeant, isLate, isWayOut, keep, kept, letGo, retype, retyping, stop } from './typeAhead.ts';

const CONTROL = 'button, input, label, [tabindex="0"], .MuiInputBase-root';

let isPressHeld = false;

/** Answers whether that is done with. A field that has gone is missed only by what is typed for it. */
function pressLater(press: MousePress): boolean {
  // What the answer has opened over it, such as the choice of a size, comes first.
  const isCovered = (layerInFront() ?? null) !== layerOf(press.target);
  if (!isCovered && pressAgain(press)) return true;
  if (!textFieldOf(press.target) || kept.length > 0) return false;
  awaitLook();
  return true;
}

/** A button that is off lets the mouse through to what holds it, but may be on by the time it is pressed. */
const buttonAt = (holder: Element, { clientX: x, clientY: y }: MouseEvent) =>
  [...holder.querySelectorAll('button:disabled')].find((button) => {
    const { left, right, top, bottom } = button.getBoundingClientRect();
    return x >= left && x <= right && y >= top && y <= bottom;
  });

/** Answers whether that press of the mouse goes no further for now. */
function holdPress(event: MouseEvent): boolean {
  const { target } = event;
  noteHands(false, event.timeStamp);
  haveLooked();
  const form = layerInFront() ?? document.querySelector('main');
  const isElsewhere = !(target instanceof Element) || !form?.contains(target) || isWayOut(target);
  if (isElsewhere) {
    letGo();
    return false;
  }
  const awaited = awaitedInFront();
  // The button that saves is off by now: whoever presses it again mostly hits what lies behind it.
  const isOff = !target.closest(CONTROL) || target.closest('[aria-disabled=true]');
  // After further typing, it is meant for that.
  const isForTyped = isAnythingMeant() && buttonAt(target, event);
  if (awaited.has('save') && isOff && !isForTyped) return true;
  // Whoever presses a field types there instead.
  const isAsked = awaited.has('answer') && !textFieldOf(target);
  if (awaited.has('save') || retyping || (!isLate && (isAnythingMeant() || isAsked))) {
    const press = notePress(event, buttonAt(target, event) ?? target);
    // Nothing has come of it yet, so that many press once more.
    const isAgain = press.target === kept.at(-1)?.press?.target && !textFieldOf(target);
    if (!isAgain) keep({ act: () => pressLater(press), needsContent: () => false, press });
    return true;
  }
  // A button that is pressed in spite of the wait must not save without what was typed.
  const isTooEarly = isAnythingMeant() && !textFieldOf(target);
  letGo();
  return isTooEarly;
}

/** Where the button was let go. Over a frame nobody hears of that, so that the next press is the end of this one. */
function endPress(event: MouseEvent): void {
  const press = kept.findLast((entry) => entry.press)?.press;
  if (!press || press.end) return;
  press.end = event;
  void retype();
}

/** A press of the mouse waits for what was typed or asked for before it: that may be the Save button. */
export function hearPress(event: MouseEvent): void {
  // A click without a place is a key's. The button of a press on a scroll bar is let go without one, too.
  if (!event.isTrusted || (event.detail === 0 && event.type !== 'mouseup')) return;
  // The other buttons of the mouse ask for a menu, and press nothing.
  if (event.button !== 0) return letGo();
  if (event.type !== 'click') endPress(event);
  if (event.type === 'mousedown') isPressHeld = holdPress(event);
  if (isPressHeld) stop(event);
}
