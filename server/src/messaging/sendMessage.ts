import type { MessageLogEntry, MessageSendRequest, MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { formatDate, formatDateOrBlank } from '@mirvo/domain/dates.ts';
import { isValidMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import { collection } from '#core/collection.ts';
import { afterCustomerBooking, customerLedger } from '#core/ledgers.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { afterCustomerEdited, customerByPhone } from '#customers/saveCustomer.ts';
import { nextDueDate } from '#customers/udhaar.ts';
import { duesOf } from '#wholesale/dues.ts';
import { claimNewsText } from './claimNews.ts';
import { fillTemplate } from './templates.ts';

export interface LoggedMessage extends MessageLogEntry {
  date: string;
  customerId: string | null;
  refType: string | null;
  refId: string | null;
}

export const messageLog = collection<LoggedMessage>('messageLog', {
  what: 'message',
  indexes: ['date', 'customerId', 'refId'],
});

const STATUS_OF_MODE = { SHARE: 'SHARE_LINK', API: 'MOCK_SENT', SKIPPED: 'SKIPPED' } as const;

const numbersOf = ({ phone, altPhone }: StoredCustomer) =>
  [phone, altPhone].flatMap((number) => (number ? mobileDigits(number) : []));

export const whatsAppNumberOf = (customer: StoredCustomer) => numbersOf(customer).find(isValidMobile) ?? null;

export const languageOf = (shop: ShopContext, customer: StoredCustomer | undefined) =>
  customer?.language ?? shop.settings.language;

/** Why no message may go to this number, or null when one may. */
export function skipReasonOf(customer: StoredCustomer | undefined, phone: string | null): string | null {
  if (customer?.whatsappOptIn === false) return 'OPTED_OUT';
  return phone !== null && isValidMobile(phone) ? null : 'INVALID_PHONE';
}

/** Whether this customer can be told anything, so that nothing says they were who got no message, or only a test. */
export function canBeTold(shop: ShopContext, customerId: string): boolean {
  const customer = customers.get(shop, customerId);
  return shop.settings.whatsappMode === 'SHARE' && skipReasonOf(customer, whatsAppNumberOf(customer)) === null;
}

/** A saved customer is written to on their own numbers only; one without a number can be given one for this message. */
function recipientOf(shop: ShopContext, request: MessageSendRequest) {
  const to = request.to ? mobileDigits(request.to) : null;
  if (!request.customerId && !request.to) throw refusal('VALIDATION');
  const customer = request.customerId ? customers.get(shop, request.customerId) : customerByPhone(shop, to);
  const ownNumbers = customer ? numbersOf(customer) : [];
  if (to && ownNumbers.some(isValidMobile) && !ownNumbers.includes(to)) throw refusal('PHONE_NOT_CUSTOMERS');
  // The first number on a record may be a landline.
  const phone = [to, ...ownNumbers].find((number) => number && isValidMobile(number)) ?? to;
  return { phone, customer };
}

/** The messages that ask a customer for what they owe. */
const REQUESTS_FOR_MONEY = ['UDHAAR_DUE', 'PARTY_STATEMENT'] as const;

/** What still waits to be sent by hand stays unsent. */
function withdraw(shop: ShopContext, which: Where<LoggedMessage>): void {
  for (const { id } of messageLog.list(shop, { where: { ...which, status: 'SHARE_LINK' } })) {
    messageLog.update(shop, id, { status: 'SKIPPED' });
    shop.emit('messaging.reminders', { withdrawn: id });
  }
}

/** Its sum is no longer true, or another request takes its place. */
export const withdrawRequest = (shop: ShopContext, customerId: string): void =>
  withdraw(shop, { customerId, template: { in: REQUESTS_FOR_MONEY } });

afterCustomerBooking.push((shop, _source, customerId) => withdrawRequest(shop, customerId));

// Somebody else may have the old number.
afterCustomerEdited.push((shop, before, after) => {
  const kept = after.whatsappOptIn ? numbersOf(after) : [];
  const lost = numbersOf(before).filter((number) => !kept.includes(number));
  withdraw(shop, { customerId: after.id, phone: { in: lost } });
});

/** A day that is reopened or counted again has other figures. */
export const withdrawDaySummary = (shop: ShopContext, date: string): void =>
  withdraw(shop, { template: 'DAY_CLOSE', refId: date });

/** What is asked for by now, whatever the sender's screen still shows, and the day in the words of the reader. */
function askedFor(
  shop: ShopContext,
  template: MessageTemplateKind,
  customer: StoredCustomer | undefined,
  language: string,
) {
  if (!customer || !REQUESTS_FOR_MONEY.some((kind) => kind === template)) return {};
  const owed = customerLedger.balances(shop, customer.id).UDHAAR;
  const amount = formatRupees(owed);
  if (template === 'PARTY_STATEMENT') {
    const { overdue } = duesOf(shop, customer.id, shop.today).ageing;
    return { amount, overdue: overdue > 0 ? formatRupees(overdue) : '', asOn: formatDate(shop.today, language) };
  }
  if (owed <= 0) throw refusal('NOTHING_DUE');
  return { amount, dueDate: formatDateOrBlank(nextDueDate(shop, customer.id), language) };
}

/** A bill and a receipt say what their customer owes in all. */
function balanceDue(shop: ShopContext, template: MessageTemplateKind, customer: StoredCustomer | undefined) {
  if (!customer || (template !== 'BILL' && template !== 'RECEIPT')) return undefined;
  const owed = customerLedger.balances(shop, customer.id).UDHAAR;
  return owed > 0 ? formatRupees(owed) : undefined;
}

/**
 * Fills a template and logs the message. In the free mode the answer is a link for the user to send by hand.
 * The automatic mode is a test mode here: this server reaches no outside service, and the log says so.
 * A link that is still `waiting` to be opened is not logged again.
 */
export function sendMessage(
  shop: ShopContext,
  request: MessageSendRequest,
  waiting?: LoggedMessage,
): MessageSendResult {
  const { phone, customer } = recipientOf(shop, request);
  const { template, params, refType = null, refId = null } = request;
  const language = request.language ?? languageOf(shop, customer);
  const text = fillTemplate(shop, template, language, {
    balance: balanceDue(shop, template, customer),
    ...params,
    ...askedFor(shop, template, customer, language),
    ...(template === 'CLAIM_UPDATE' && { status: claimNewsText(params.status, language) }),
    name: customer?.name ?? params.name,
  });

  const reason = skipReasonOf(customer, phone);
  const mode = reason ? 'SKIPPED' : shop.settings.whatsappMode;
  const waLink = mode === 'SHARE' ? whatsAppChatLink(phone, text) : null;
  if (waLink && waiting?.waLink === waLink) return { mode, waLink, text, logId: waiting.id, reason };
  if (customer && REQUESTS_FOR_MONEY.some((kind) => kind === template)) withdrawRequest(shop, customer.id);
  const logged = messageLog.add(shop, {
    template,
    status: STATUS_OF_MODE[mode],
    date: shop.today,
    createdAt: shop.now,
    customerId: customer?.id ?? null,
    customerName: customer?.name ?? (params.name || null),
    phone,
    refType,
    refId,
    reason,
    waLink,
    text,
  });
  return { mode, waLink, text, logId: logged.id, reason };
}
