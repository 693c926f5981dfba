/** Amounts are whole paise and rates are whole basis points (10000 = 100 %) everywhere in Mirvo. */

const NO_VALUE = '—';

/**
 * Indian digit grouping (12,34,567.00), written by hand because the locale formatters disagree:
 * ml-IN groups by thousands and bn-IN changes the digits.
 */
export function groupIndian(value: number, decimals = 2): string {
  const [whole = '', fraction] = Math.abs(value).toFixed(decimals).split('.');
  const grouped = whole.replace(/\B(?=(\d\d)*\d{3}$)/g, ',');
  return `${value < 0 ? '-' : ''}${grouped}${fraction ? `.${fraction}` : ''}`;
}

export function formatPaise(paise: number, options: { decimals?: number; symbol?: boolean } = {}): string {
  const { decimals = 2, symbol = true } = options;
  return `${paise < 0 ? '-' : ''}${symbol ? '₹' : ''}${groupIndian(Math.abs(paise) / 100, decimals)}`;
}

export function formatRupees(paise: number | null | undefined, decimals: 0 | 2 = 2): string {
  return paise == null ? NO_VALUE : formatPaise(paise, { decimals });
}

/** A movement of money, with "+" or a true minus sign in front. */
export function formatSignedMoney(paise: number): string {
  const sign = paise > 0 ? '+' : paise < 0 ? '−' : '';
  return sign + formatPaise(Math.abs(paise));
}

export function formatBp(bp: number): string {
  const percent = bp / 100;
  return `${Number.isInteger(percent) ? percent : percent.toFixed(2).replace(/0$/, '')}%`;
}

export function formatPercent(bp: number | null | undefined): string {
  return bp == null ? NO_VALUE : formatBp(bp);
}

export function formatCount(count: number | null | undefined): string {
  return count == null ? NO_VALUE : groupIndian(count, 0);
}

const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

function parseHundredths(text: string): number | null {
  if (!DECIMAL.test(text)) return null;
  const hundredths = Math.round(Number(text) * 100);
  return Number.isFinite(hundredths) ? hundredths + 0 : null;
}

/** Typed rupees as paise, or null when unreadable. Negative amounts are read: the caller checks the sign. */
export function parseRupees(text: string): number | null {
  return parseHundredths(text.replace(/[,₹\s]/g, ''));
}

/** A typed percentage as basis points. Commas stay, so that "1,5" is refused rather than read as 15 %. */
export function parsePercentBp(text: string): number | null {
  return parseHundredths(text.replace(/[%\s]/g, ''));
}

/** A quantity that is kept in thousandths, such as 1.5 metres. */
export function formatMilliQty(milli: number): string {
  return (milli / 1000).toLocaleString('en-IN', { maximumFractionDigits: 3 });
}
