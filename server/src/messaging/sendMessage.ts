import type { MessageLogEntry, MessageSendRequest, MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { isValidMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import { renderMessageTemplate } from '@mirvo/domain/messageTemplate.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { claimNewsText } from './claimNews.ts';
import { STANDARD_TEXTS } from './templates.ts';

export const messageLog = collection<MessageLogEntry>('messageLog', {
  what: 'message',
  indexes: ['date', 'customerId'],
});

const STATUS_OF_MODE = { SHARE: 'SHARE_LINK', API: 'MOCK_SENT', SKIPPED: 'SKIPPED' } as const;

/** A saved customer is written to on their own numbers only; one without a number can be given one for this message. */
function recipientOf(shop: ShopContext, request: MessageSendRequest) {
  const to = request.to ? mobileDigits(request.to) : null;
  if (!request.customerId) {
    if (!request.to) throw refusal('VALIDATION');
    return { phone: to, customer: customers.first(shop, { where: { mobile: to } }) };
  }
  const customer = customers.get(shop, request.customerId);
  const ownNumbers = [customer.phone, customer.altPhone].flatMap((phone) => (phone ? [mobileDigits(phone)] : []));
  if (to && ownNumbers.some(isValidMobile) && !ownNumbers.includes(to)) throw refusal('PHONE_NOT_CUSTOMERS');
  return { phone: to ?? ownNumbers.find(isValidMobile) ?? null, customer };
}

/**
 * Fills a template and logs the message. In the free mode the answer is a link for the user to send by hand.
 * The automatic mode is a test mode here: this server reaches no outside service, and the log says so.
 */
export function sendMessage(shop: ShopContext, request: MessageSendRequest): MessageSendResult {
  const { phone, customer } = recipientOf(shop, request);
  const { template, params, refType = null, refId = null } = request;
  const language = request.language ?? customer?.language ?? shop.settings.language;
  const text = renderMessageTemplate(STANDARD_TEXTS[language][template], {
    ...params,
    ...(template === 'CLAIM_UPDATE' && { status: claimNewsText(params.status, language) }),
    name: params.name || customer?.name,
    shop: shop.profile.name,
  });

  const reachable = phone !== null && isValidMobile(phone);
  const reason = customer?.whatsappOptIn === false ? 'OPTED_OUT' : reachable ? null : 'INVALID_PHONE';
  const mode = reason ? 'SKIPPED' : shop.settings.whatsappMode;
  const waLink = mode === 'SHARE' ? whatsAppChatLink(phone, text) : null;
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
