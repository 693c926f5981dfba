/** Somebody sees, or feels, that the last digits were wrong, though the cursor has gone on by itself. */
export const isForLastDigits = ({ key }: Pick<KeyboardEvent, 'key'>): boolean => /^(Backspace|ArrowLeft)$/.test(key);

/** The key then does what it does in any field. */
export function goToLastDigit(field: HTMLInputElement | null): void {
  field?.focus();
  field?.setSelectionRange(field.value.length, field.value.length);
}
