/** The zeros of Hindi, Bengali, Tamil and Malayalam keyboards end in a hexadecimal 6, and the other digits follow. */
export const toLatinDigits = (typed: string): string =>
  typed.replace(/[०-९০-৯௦-௯൦-൯]/g, (digit) => String((digit.charCodeAt(0) & 15) - 6));

/** Cut here rather than by the field's own limit, so that a pasted "98765 43210" keeps all its digits. */
export const digitsOnly = (typed: string, most: number): string =>
  toLatinDigits(typed).replace(/\D/g, '').slice(0, most);
