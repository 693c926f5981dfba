import { isSelectAll } from '#hands/pressKey.ts';

type Key = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'metaKey' | 'preventDefault'>;

/** On its own it does nothing yet. */
export const isModifier = ({ key }: Pick<Key, 'key'>): boolean => /^(Shift|Control|Meta)$/.test(key);

/** Somebody sees, or feels, that the number was wrong, though the cursor has gone on by itself. */
export const isForLastDigits = (event: Key): boolean =>
  /^(Backspace|ArrowLeft)$/.test(event.key) || (event.shiftKey && /^(Tab|Home)$/.test(event.key)) || isSelectAll(event);

/** The key then does what it does in any field. Shift+Tab, or none, selects the number. */
export function enterMobile(field: HTMLInputElement | null, event?: Key): void {
  field?.focus();
  if (event && event.key !== 'Tab') return field?.setSelectionRange(field.value.length, field.value.length);
  event?.preventDefault();
  field?.select();
}
