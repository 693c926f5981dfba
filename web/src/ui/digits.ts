/** Cut here rather than by the field's own limit, so that a pasted "98765 43210" keeps all its digits. */
export const digitsOnly = (typed: string, most: number): string => typed.replace(/\D/g, '').slice(0, most);
