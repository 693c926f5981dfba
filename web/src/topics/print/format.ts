import { shownSize } from '@mirvo/domain/footwear.ts';
import { groupIndian } from '@mirvo/domain/money.ts';

type Text = string | null | undefined | false;

function signedAmount(paise: number | null | undefined, symbol: string): string {
  if (paise == null) return '';
  return `${paise < 0 ? '-' : ''}${symbol}${groupIndian(Math.abs(paise) / 100)}`;
}

/** Money in rows and tables. Unlike on screen, a missing value prints as nothing. */
export function printAmount(paise: number | null | undefined): string {
  return signedAmount(paise, '');
}

export function printRupees(paise: number | null | undefined): string {
  return signedAmount(paise, '₹');
}

/** An amount taken off, such as a discount; nothing when there is none. */
export function printDeduction(paise: number): string {
  return paise === 0 ? '' : `− ${printAmount(paise)}`;
}

export function printPercent(basisPoints: number | null | undefined): string {
  if (basisPoints == null) return '';
  return `${(basisPoints / 100).toFixed(basisPoints % 100 === 0 ? 0 : 2)}%`;
}

/** dd-mm-yyyy. */
export function printDate(date: string | null | undefined): string {
  return date ? date.slice(0, 10).split('-').reverse().join('-') : '';
}

/** The texts that are not blank, trimmed, with the separator between them. */
export function joinTexts(separator: string, ...parts: Text[]): string {
  return parts.flatMap((part) => (part && part.trim()) || []).join(separator);
}

export function printItemDetail(line: { name?: Text; colour?: Text; size?: string | null }): string {
  return joinTexts(' · ', line.name, line.colour, shownSize(line.size));
}

/** An address line. People type the city into the address too, so what an earlier part holds is not said again. */
export function joinDistinctParts(...parts: Text[]): string {
  const taken: string[] = [];
  for (const part of parts) {
    const text = part && part.trim();
    if (text && !taken.some((earlier) => earlier.toLowerCase().includes(text.toLowerCase()))) taken.push(text);
  }
  return taken.join(', ');
}
