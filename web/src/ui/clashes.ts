import { flushSync } from 'react-dom';

const FIELDS = 'input:not([aria-hidden]), textarea, [role=combobox]:not(input)';

const textOf = (field: Element) =>
  field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement ? field.value : field.textContent;

const labelOf = (field: Element) =>
  field.closest('.MuiFormControl-root')?.querySelector('.MuiInputLabel-root')?.textContent ?? field.ariaLabel;

/**
 * Has a form draw what somebody else has entered and then, before anybody sees that, what was typed in it. Answers what
 * its fields read only the first time, such as "Phone: 9847012345": no form needs to know how to say its own values.
 */
export function textsOnlyOf(drawTheirs: () => void, drawOwn: () => void): string[] {
  flushSync(drawTheirs);
  const theirs = new Map([...document.querySelectorAll(FIELDS)].map((field) => [field, textOf(field)]));
  flushSync(drawOwn);
  return [...theirs].flatMap(([field, text]) =>
    field.isConnected && text !== textOf(field) ? `${labelOf(field)}: ${text || '—'}` : [],
  );
}
