/** The last ten digits of a typed number, which drops +91, a leading 0 and any punctuation. */
export function mobileDigits(text: string): string {
  return text.replace(/\D/g, '').slice(-10);
}

/** A number without the +91 or 0 that may stand before an Indian mobile. Until all of that is typed, it stays. */
export function withoutMobilePrefix(typed: string): string {
  const phone = typed.replace(/[^\d+]/g, '');
  return /^(?:(?:\+|00)?91|0)([6-9]\d{9})$/.exec(phone)?.[1] ?? phone;
}

/** Ten digits, none of which is the 0 before a mobile. */
export const isWholeMobile = (typed: string): boolean => /^[1-9]\d{9}$/.test(typed);

export function isValidMobile(text: string): boolean {
  return /^[6-9]\d{9}$/.test(mobileDigits(text));
}

/** Checks the form only, not the check character. */
export function isValidGstin(text: string): boolean {
  return /^\d{2}[A-Z]{5}\d{4}[A-Z][1-9A-Z]Z[\dA-Z]$/.test(text.trim().toUpperCase());
}
