/** Any field that names a keyboard of figures: `text` is for those with signs that it lacks, as in 10:30. */
const figureOf = (target: EventTarget | null): HTMLInputElement | null =>
  target instanceof HTMLInputElement && /numeric|decimal|text/.test(target.inputMode) && target.selectionStart !== null
    ? target
    : null;

/** So is an empty one: the figure that an answer puts there is typed over, too. */
const isAllSelected = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  selectionStart === 0 && selectionEnd === value.length;

/** Whoever draws the mouse over some digits means those. A hand that slips marks one at most. */
const hasMarked = ({ selectionStart, selectionEnd }: HTMLInputElement) =>
  Number(selectionEnd) - Number(selectionStart) > 1;

/** A narrow cell, whose figure does not begin at its left: most presses would put the cursor before that. */
const isSize = (figure: HTMLInputElement) => /center|right/.test(getComputedStyle(figure).textAlign);

/**
 * As in a spreadsheet, a figure is wholly selected when its field gets the cursor, and typing replaces it. It stays so when
 * it is pressed again, as after a look at the paper. Only the next press puts the cursor into it.
 */
export function selectFigures(): void {
  /** What was pressed last, and how often since the last key. */
  let pressed: EventTarget | null = null;
  let presses = 0;
  /** Selected once the button is let go, as the press itself puts the cursor somewhere. */
  let entered: HTMLInputElement | null = null;
  /** Goes on where it was when the person comes back from another window. */
  let left: EventTarget | null = null;
  let selected: HTMLInputElement | null = null;
  const listen = <Type extends keyof WindowEventMap>(type: Type, act: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, act, { capture: true });

  function selectAll(figure: HTMLInputElement) {
    figure.select();
    selected = figure;
  }

  listen('mousedown', ({ target, button, shiftKey }) => {
    presses = target === pressed ? presses + 1 : 1;
    pressed = target;
    entered = null;
    const figure = figureOf(target);
    if (!figure || button !== 0 || shiftKey) return;
    const isEntered = presses < 3 && (figure !== document.activeElement || isAllSelected(figure));
    if (isEntered || isSize(figure)) entered = figure;
    // What is selected, as it stays while a list or a button has the cursor, would be carried off by the mouse.
    getSelection()?.removeAllRanges();
  });
  listen('mouseup', () => {
    if (entered && entered === document.activeElement && (isSize(entered) || !hasMarked(entered))) selectAll(entered);
    entered = null;
  });
  listen('focusout', ({ target }) => (left = target === document.activeElement ? target : null));
  listen('focusin', ({ target }) => {
    const figure = figureOf(target);
    if (figure && figure !== entered && figure !== left) selectAll(figure);
  });
  listen('keydown', (event) => {
    pressed = null;
    const figure = figureOf(event.target);
    // That selects all, and would undo it here.
    if (figure && event.shiftKey && /^(Home|End)$/.test(event.key) && isAllSelected(figure)) event.preventDefault();
  });
  // A finger that rests on a selected size could carry its pairs off.
  listen('dragstart', (event) => {
    if (figureOf(event.target)) event.preventDefault();
  });

  // A change from elsewhere puts the cursor at the end, where what is typed next would be added to it.
  document.addEventListener('selectionchange', () => {
    const figure = figureOf(document.activeElement);
    selected = figure && isAllSelected(figure) ? figure : null;
  });
  listen('input', () => (selected = null));
  new MutationObserver(() => {
    if (selected && selected === document.activeElement) selected.select();
  }).observe(document.body, { subtree: true, attributeFilter: ['value'] });
}
