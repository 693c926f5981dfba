type Key = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'preventDefault'>;

/** Somebody sees, or feels, that the last digits were wrong, though the cursor has gone on by itself. */
export const isForLastDigits = ({ key, shiftKey }: Key): boolean =>
  /^(Backspace|ArrowLeft)$/.test(key) || (key === 'Tab' && shiftKey);

/** The key then does what it does in any field. Shift+Tab, or none, selects the number. */
export function enterMobile(field: HTMLInputElement | null, event?: Key): void {
  field?.focus();
  if (event && event.key !== 'Tab') return field?.setSelectionRange(field.value.length, field.value.length);
  event?.preventDefault();
  field?.select();
}
