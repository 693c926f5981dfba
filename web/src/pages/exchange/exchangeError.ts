/*
 * Turns a failed exchange call into a sentence for the cashier. Each detail is made readable
 * first, as money, a date or a label where its name calls for it, then the exchange texts are
 * filled with the details, and a few codes pick a more exact text. Errors other than ApiError go
 * straight to the general wording.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { ApiError } from '#platform/apiError.ts';
import { errorMessage, errorMessageFrom, t, tOr } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { formatDate } from '#ui/format.ts';

/** The last three come with a new bill that is refused for too much cash. */
const EXCHANGE_DETAIL_MONEY_KEYS = new Set(
  'amount paid total expected mrp refund given needed cashNow priorToday limit'.split(' '),
);

const TEXT_DETAILS: Record<string, (text: string) => string> = {
  date: formatDate,
  lastDayClosed: formatDate,
  size: sizeLabel,
  colour: colourLabel,
};

function readableDetail(code: string, name: string, value: unknown): unknown {
  if (typeof value === 'string') return TEXT_DETAILS[name]?.(value) ?? value;
  // For other codes available stays a plain number, since the name alone does not show that it is
  // money.
  const isMoney = EXCHANGE_DETAIL_MONEY_KEYS.has(name) || (code === 'CREDIT_NOTE_USED' && name === 'available');
  return typeof value === 'number' && isMoney ? formatRupees(value) : value;
}

/** Purchases and repair word some of the same codes for themselves, so the desk's own texts come first. */
export function exchangeErrorText(error: unknown): string {
  if (!(error instanceof ApiError)) return errorMessage(error);
  const { code, status, details = {} } = error;
  if (code === 'CUSTOMER_REQUIRED') return t('exchange.settle.needCustomer');

  // Without an invoice number the refusal is about the customer's balance, which has its own text.
  const told = code === 'CREDIT_NOTE_USED' && !details.invoiceNo ? 'CREDIT_NOTE_USED_BALANCE' : code;
  const readable = Object.entries(details).map(([name, value]) => [name, readableDetail(code, name, value)]);
  const text = errorMessageFrom('errors_exchange', new ApiError(told, status, Object.fromEntries(readable)));
  return code === 'NOT_FOUND' && typeof details.what === 'string'
    ? tOr(`exchange.notFound.${details.what}`, text)
    : text;
}
