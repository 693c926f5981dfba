import { toLatinDigits } from './text.ts';

/**
 * The ten digits of an Indian number, without +91, a leading 0 and punctuation. Any other number keeps all that it has: cut
 * to ten digits, it would be a stranger's mobile.
 */
export function mobileDigits(text: string): string {
  const phone = toLatinDigits(text).replace(/[^\d+]/g, '');
  return /^(?:(?:\+|00)?91|0)?(\d{10})$/.exec(phone)?.[1] ?? phone;
}

/** The phone number that a text is, however it is written. Nothing for any other text, or for a part of a number. */
export function phoneNumberIn(text: string): string | undefined {
  const digits = mobileDigits(text);
  return /^[\d\s+()-]+$/.test(toLatinDigits(text)) && digits.length >= 10 ? digits : undefined;
}

/** A number without the +91 or 0 that may stand before an Indian mobile. Until all of that is typed, it stays. */
export function withoutMobilePrefix(typed: string): string {
  return isValidMobile(typed) ? mobileDigits(typed) : toLatinDigits(typed).replace(/[^\d+]/g, '');
}

/** A mobile with a digit too many. A number from abroad begins with + or 00. */
export const isLongMobile = (typed: string): boolean => /^(?:(?:\+|00)?91|0)?[6-9]\d{10,}$/.test(mobileDigits(typed));

/** Ten digits, none of which is the 0 before a mobile. */
export const isWholeMobile = (typed: string): boolean => /^[1-9]\d{9}$/.test(typed);

export function isValidMobile(text: string): boolean {
  return /^[6-9]\d{9}$/.test(mobileDigits(text));
}

/** Checks the form only, not the check character. */
export function isValidGstin(text: string): boolean {
  return /^\d{2}[A-Z]{5}\d{4}[A-Z][1-9A-Z]Z[\dA-Z]$/.test(text.trim().toUpperCase());
}
