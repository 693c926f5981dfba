import { flushSync } from 'react-dom';
import { cursorPlace, SLIP_PX } from './cursor.ts';
import { layerInFront, textFieldOf } from './keyTargets.ts';

type Key = Pick<KeyboardEvent, 'key'> & Partial<KeyboardEvent>;

const FOCUSABLE = 'a[href], button, input, textarea, select, [tabindex]';
/** The ends of a dialog, where its kit turns the cursor back. */
const TURNS = '[data-testid^=sentinel]';

/** Of a group of radio buttons, only the chosen one is a stop. */
const isStop = (element: HTMLElement) =>
  element.tabIndex >= 0 &&
  !element.matches(`:disabled, ${TURNS}`) &&
  !(element instanceof HTMLInputElement && element.type === 'radio' && !element.checked) &&
  element.checkVisibility({ visibilityProperty: true });

/** To where Tab leads, or Shift+Tab: round in a dialog, and at the end of a page out of it. */
export function goToNextField(isBack = false): void {
  const layer = layerInFront();
  const all = [...(layer ?? document).querySelectorAll<HTMLElement>(FOCUSABLE)];
  if (isBack) all.reverse();
  const here = all.findIndex((element) => element === cursorPlace());
  const next = [...all.slice(here + 1), ...(layer ? all.slice(0, here + 1) : [])].find(isStop);
  if (next) next.focus();
  else if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  if (next instanceof HTMLInputElement) next.select();
}

const EDITS: Record<string, [command: string, direction: string]> = {
  Backspace: ['delete', 'backward'],
  Delete: ['forwardDelete', 'forward'],
};
const MOVES: Record<string, [direction: string, by: string, withCtrl: string]> = {
  ArrowLeft: ['backward', 'character', 'word'],
  ArrowRight: ['forward', 'character', 'word'],
  Home: ['backward', 'lineboundary', 'documentboundary'],
  End: ['forward', 'lineboundary', 'documentboundary'],
};

function submit({ form }: HTMLInputElement): void {
  const button = form?.querySelector<HTMLButtonElement>('button[type=submit]');
  if (button) button.click();
  else form?.requestSubmit();
}

/** Whether it enters or asks for something, rather than moving the cursor. */
export const isSign = ({ key }: Key): boolean => key.length === 1 || /^F\d/.test(key);

export const isSelectAll = ({ key, ctrlKey, metaKey }: Key) => Boolean(ctrlKey || metaKey) && /^a$/i.test(key);

/** Whether that may be how the choice of a closed list begins, or goes on. Such a list lets the key pass. */
export const isChosenBy = (key: string, { role, dataset, innerText }: HTMLElement): boolean =>
  role === 'combobox' && (dataset.choice ?? innerText).toLowerCase().includes(key.toLowerCase());

/** Of the keys with Ctrl, all others ask something of the browser. */
export const isEdit = (pressed: Key): boolean =>
  !pressed.altKey && (isSelectAll(pressed) || pressed.key in EDITS || pressed.key in MOVES);

function deleteText(
  { selectionStart, selectionEnd }: HTMLInputElement | HTMLTextAreaElement,
  [command, direction]: [string, string],
  isWord: boolean,
): void {
  if (isWord && selectionStart === selectionEnd) document.getSelection()?.modify('extend', direction, 'word');
  document.execCommand(command);
}

/** What the browser does with a key that the page has made no use of. False if that is the browser's secret. */
function doAsBrowser(pressed: Key): boolean {
  const { key, ctrlKey, metaKey, shiftKey } = pressed;
  const target = document.activeElement;
  const field = textFieldOf(target);
  if (isSelectAll(pressed)) field?.select();
  const isCommand = Boolean(ctrlKey || metaKey);
  if (isCommand && !EDITS[key] && !MOVES[key]) return true;
  if (key === 'Tab') goToNextField(shiftKey);
  else if (!field) {
    const presses = key === ' ' || (key === 'Enter' && !(target instanceof HTMLInputElement));
    if (presses && target instanceof HTMLElement && target.matches('a, button, input')) target.click();
    return presses || (key.length > 1 && !EDITS[key]) || (target instanceof HTMLElement && isChosenBy(key, target));
  } else if (key.length === 1) return document.execCommand('insertText', false, key);
  else if (EDITS[key]) deleteText(field, EDITS[key], isCommand);
  else if (MOVES[key]) {
    const [direction, by, withCtrl] = MOVES[key];
    document.getSelection()?.modify(shiftKey ? 'extend' : 'move', direction, isCommand ? withCtrl : by);
  } else if (key !== 'Enter') return true;
  else if (field instanceof HTMLInputElement) submit(field);
  else document.execCommand('insertLineBreak');
  return true;
}

/** A press of the mouse that goes on later. By then, an answer may have moved what it hit. */
export interface MousePress {
  target: Element;
  start: MouseEvent;
  /** The place in a text, which not every browser knows. */
  text: CaretPosition | null | undefined;
  /** Of the target. */
  top: number;
  /** Where the button was let go. */
  end?: MouseEvent;
}

export const notePress = (start: MouseEvent, target: Element): MousePress => ({
  target,
  start,
  top: target.getBoundingClientRect().top,
  text: document.caretPositionFromPoint?.(start.clientX, start.clientY),
});

const distance = (start: MouseEvent, end: MouseEvent) =>
  Math.hypot(end.clientX - start.clientX, end.clientY - start.clientY);

/** The place to which the mouse was drawn. It may have left its line, or the field. */
function drawnTo(field: HTMLElement, { start, end = start, top }: MousePress): number | undefined {
  const moved = field.getBoundingClientRect().top - top;
  const places = [end, start].map(({ clientY }) => document.caretPositionFromPoint?.(end.clientX, clientY + moved));
  return places.find((place) => place?.offsetNode === field)?.offset;
}

/**
 * Puts the cursor where the mouse was pressed, and marks what it was drawn over. A double click selects the figure or the
 * word there, a triple one all.
 */
function markText(field: HTMLInputElement | HTMLTextAreaElement, press: MousePress): void {
  const { start, text, end = start } = press;
  const { detail: clicks, shiftKey } = start;
  if (clicks > (text ? 2 : 1)) return field.select();
  if (text?.offsetNode !== field) return;
  const { value, selectionStart, selectionEnd, selectionDirection } = field;
  const { offset } = text;
  if (clicks > 1) {
    const wordStart = value.slice(0, offset).search(/\S*$/);
    return field.setSelectionRange(wordStart, offset + value.slice(offset).search(/\s|$/));
  }
  const isToLeft = end.clientX < start.clientX;
  const last = distance(start, end) > SLIP_PX ? (drawnTo(field, press) ?? (isToLeft ? 0 : value.length)) : offset;
  // With Shift it marks what lies between the cursor and that place.
  const first = shiftKey ? ((selectionDirection === 'backward' ? selectionEnd : selectionStart) ?? 0) : offset;
  field.setSelectionRange(Math.min(first, last), Math.max(first, last));
}

/** Whoever slides off a button has thought better of it. `moved`: how far an answer has moved that meanwhile. */
function hasLeft(control: Element, { start, end = start }: MousePress, moved: number): boolean {
  const { left, right, top, bottom } = control.getBoundingClientRect();
  const [x, y] = [end.clientX, end.clientY + moved];
  return distance(start, end) > SLIP_PX && (x < left || x > right || y < top || y > bottom);
}

/** Presses what the mouse was pressed on earlier, and answers whether that is still there. */
export function pressAgain(mouse: MousePress): boolean {
  const { target } = mouse;
  const control = target.closest<HTMLElement>(FOCUSABLE);
  if (!target.isConnected || control?.matches(':disabled')) return false;
  function press(type: string, { target: hit, clientX, clientY, shiftKey } = mouse.start): boolean {
    const place = hit instanceof Element && hit.isConnected && !hit.contains(target) ? hit : target;
    const init = { clientX, clientY, shiftKey, bubbles: true, cancelable: true, view: window };
    return place.dispatchEvent(new MouseEvent(type, init));
  }
  const field = textFieldOf(target);
  const moved = target.getBoundingClientRect().top - mouse.top;
  if (press('mousedown')) {
    control?.focus();
    if (field) markText(field, mouse);
  }
  press('mouseup', mouse.end);
  if (!hasLeft(control ?? target, mouse, moved)) press('click');
  return true;
}

let pressing = false;
/** Asked by whoever hears the keyboard: the page's own keys are neither a person's nor a gun's. */
export const isOwnPress = (): boolean => pressing;

/** Presses a key as if at the keyboard. Answers false if nobody but the keyboard can. */
export function pressKey(pressed: Key, target: EventTarget = document.activeElement ?? document.body): boolean {
  const { key, code = key, shiftKey, ctrlKey, altKey, metaKey, repeat } = pressed;
  const modifiers = { shiftKey, ctrlKey, altKey, metaKey, repeat };
  const event = new KeyboardEvent('keydown', { key, code, ...modifiers, bubbles: true, cancelable: true });
  pressing = true;
  // A list compares each key with the choice that it shows, and a dialog that the key closes is gone before it types.
  const isDone = !flushSync(() => target.dispatchEvent(event)) || flushSync(() => doAsBrowser(pressed));
  // A chip is pressed when the space bar is let go.
  if (key === ' ') flushSync(() => target.dispatchEvent(new KeyboardEvent('keyup', { key, code, bubbles: true })));
  pressing = false;
  return isDone;
}
