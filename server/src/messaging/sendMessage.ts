import type { MessageLogEntry, MessageSendRequest, MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { isValidMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import { collection } from '#core/collection.ts';
import { afterCustomerBooking } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { customerByPhone } from '#customers/saveCustomer.ts';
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

/** A saved customer is written to on their own numbers only; one without a number can be given one for this message. */
function recipientOf(shop: ShopContext, request: MessageSendRequest) {
  const to = request.to ? mobileDigits(request.to) : null;
  if (!request.customerId) {
    if (!request.to) throw refusal('VALIDATION');
    return { phone: to, customer: customerByPhone(shop, to) };
  }
  const customer = customers.get(shop, request.customerId);
  const ownNumbers = numbersOf(customer);
  if (to && ownNumbers.some(isValidMobile) && !ownNumbers.includes(to)) throw refusal('PHONE_NOT_CUSTOMERS');
  return { phone: to ?? whatsAppNumberOf(customer), customer };
}

/** The messages that ask a customer for what they owe. */
const REQUESTS_FOR_MONEY = ['UDHAAR_DUE', 'PARTY_STATEMENT'] as const;

/** A request that still waits to be sent by hand stays unsent: its sum is no longer true, or another takes its place. */
export function withdrawRequest(shop: ShopContext, customerId: string): void {
  const waiting = { customerId, template: { in: REQUESTS_FOR_MONEY }, status: 'SHARE_LINK' } as const;
  for (const { id } of messageLog.list(shop, { where: waiting })) {
    messageLog.update(shop, id, { status: 'SKIPPED' });
    shop.emit('messaging.reminders', { withdrawn: id });
  }
}

afterCustomerBooking.push((shop, _source, customerId) => withdrawRequest(shop, customerId));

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
    ...params,
    ...(template === 'CLAIM_UPDATE' && { status: claimNewsText(params.status, language) }),
    name: params.name || customer?.name,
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
