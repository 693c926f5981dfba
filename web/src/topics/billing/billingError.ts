/*
 * Words a refused billing request for the cashier. The details are first made readable one by one,
 * by their name and the refusal's code, and then filled into the general message for that code.
 * Two cases have sentences of their own: a missing right to give udhaar, and something that was
 * not found.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { ApiError } from '#platform/apiError.ts';
import { errorMessage, t, tOr } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';

/**
 * A number under one of these names is taken as paise. An amount under a name that is not listed
 * would appear raw, as 12550 instead of ₹125.50.
 */
const MONEY_DETAILS = new Set([
  'available',
  'balance',
  'amount',
  'paid',
  'total',
  'expected',
  'wanted',
  'cashNow',
  'priorToday',
  'limit',
  'mrp',
]);

/** The figures of these refusals are serial numbers, uses or points. */
const CODES_WITHOUT_MONEY = new Set([
  'NUMBER_GAP',
  'NUMBER_ALREADY_USED',
  'COUPON_LIMIT_REACHED',
  'COUPON_CUSTOMER_LIMIT',
  'LOYALTY_MIN_POINTS',
  'LOYALTY_BALANCE_LOW',
]);

/**
 * Only `available` and `wanted` are counts here; an `mrp` beside them is still money.
 */
const CODES_COUNTING_PAIRS = new Set(['STOCK_SHORT', 'OLD_MRP_NOT_AVAILABLE', 'SECONDS_NOT_AVAILABLE']);

/**
 * Text in any other form comes back unchanged.
 */
const dayFirst = (date: string) => date.replace(/^(\d{4})-(\d\d)-(\d\d)$/, '$3-$2-$1');

const TEXT_DETAILS: Record<string, (text: string) => string> = {
  size: sizeLabel,
  colour: colourLabel,
  status: (status) => translateCodeOrWords('billing.status', status),
  mode: (mode) => translateCodeOrWords('billing.tender', mode),
  validFrom: dayFirst,
  validTo: dayFirst,
};

function isMoney(code: string, name: string): boolean {
  const countsPairs = CODES_COUNTING_PAIRS.has(code) && (name === 'available' || name === 'wanted');
  return MONEY_DETAILS.has(name) && !CODES_WITHOUT_MONEY.has(code) && !countsPairs;
}

/**
 * Numbers go by code and name, text by name alone; other values pass through untouched.
 */
function readableDetail(code: string, name: string, value: unknown): unknown {
  if (typeof value === 'number') return isMoney(code, name) ? formatRupees(value) : value;
  return typeof value === 'string' ? (TEXT_DETAILS[name]?.(value) ?? value) : value;
}

/** A refusal in the cashier's words: rupees instead of paise, labels instead of codes. */
export function billingErrorText(error: unknown): string {
  if (!(error instanceof ApiError)) return errorMessage(error);
  const { code, status, details = {} } = error;
  if (code === 'FORBIDDEN' && details.perm === 'udhaar:create') return t('billing.pay.noUdhaarPerm');

  const readable = Object.fromEntries(
    Object.entries(details).map(([name, value]) => [name, readableDetail(code, name, value)]),
  );
  // A new error carries the readable details, so the one passed in keeps its raw figures for other
  // readers.
  const text = errorMessage(new ApiError(code, status, readable));
  return code === 'NOT_FOUND' && typeof details.what === 'string'
    ? tOr(`billing.notFound.${details.what}`, text, readable)
    : text;
}
