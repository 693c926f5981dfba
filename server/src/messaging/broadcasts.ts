/*
 * Sends one offer to many customers and shows beforehand whom it would reach. Preview and sending
 * work out the audience in the same way, from the filters and from who can be messaged, and choose
 * the text by each reader's language. Sending works it out afresh, so its count can differ from a
 * preview seen earlier. Each message is logged with the broadcast's id as its reference, and the
 * detail view finds the messages again by that.
 */
import type { Broadcast, BroadcastDetail, BroadcastFields, BroadcastPreview } from '@mirvo/domain/api/broadcasts.ts';
import type { MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { LANGUAGE_CODES, type LanguageCode } from '@mirvo/domain/languages.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { invoiceLines } from '#sales/records.ts';
import { languageOf, messageLog, sendMessage, skipReasonOf, whatsAppNumberOf } from './sendMessage.ts';
import { fillTemplate } from './templates.ts';

const MAX_AUDIENCE = 2000;
const SAMPLE_SIZE = 10;

export const broadcasts = collection<Broadcast>('broadcasts', { what: 'broadcast' });

/** Null when the filters ask nothing about purchases. */
function buyersOf(shop: ShopContext, { boughtWithinDays, brandId, categoryId }: BroadcastFields['filters']) {
  // Null and an empty list mean different things to `audienceOf`: null sets no condition, while an
  // empty list leaves nobody.
  if (!boughtWithinDays && !brandId && !categoryId) return null;
  const from = boughtWithinDays ? addDays(shop.today, -boughtWithinDays) : undefined;
  const where = {
    status: 'ACTIVE',
    date: { from },
    brandId: brandId ?? undefined,
    categoryId: categoryId ?? undefined,
  } as const;
  // The conditions hold for one and the same invoice line, so a brand and a category must meet in
  // a single purchase. A customer with several such lines is named once.
  return invoiceLines.distinct(shop, 'customerId', { where });
}

/** Only those who agreed to messages and can be reached. */
function audienceOf(shop: ShopContext, { filters }: BroadcastFields): StoredCustomer[] {
  // Null filters become undefined, which sets no condition. The language is compared afterwards in
  // code, since `languageOf` works it out from the shop and the customer. Ordering by name also
  // decides who appears in the sample.
  return customers
    .list(shop, {
      where: { id: { in: buyersOf(shop, filters) ?? undefined } },
      search: { text: filters.city ?? undefined, in: ['city', 'address'] },
      orderBy: 'name',
    })
    .filter((customer) => skipReasonOf(customer, whatsAppNumberOf(customer)) === null)
    .filter((customer) => !filters.language || languageOf(shop, customer) === filters.language);
}

/** A language that the offer was not written in gets the shop's text, or else any. */
function paramsIn(shop: ShopContext, { message, subject }: BroadcastFields, language: LanguageCode) {
  // An empty text counts as not written, hence `||` and not `??`. With en 'Sale!' and bn '', a
  // Bengali reader in a shop set to English gets 'Sale!'.
  const text = message[language] || message[shop.settings.language] || Object.values(message).find(Boolean);
  return { message: text ?? '', brand: subject ?? '' };
}

function requireMessage({ template, subject, message }: BroadcastFields): void {
  // An offer on a chosen template needs its subject; without a template it needs a text in at
  // least one language.
  if (!(template ? subject : Object.values(message).some(Boolean))) throw refusal('BROADCAST_MESSAGE_REQUIRED');
}

export function previewBroadcast(shop: ShopContext, offer: BroadcastFields): BroadcastPreview {
  requireMessage(offer);
  const audience = audienceOf(shop, offer);
  const readers = Map.groupBy(audience, (customer) => languageOf(shop, customer));
  // The sample text greets the first reader of that language by name. A language without readers
  // still gets a text, with the name undefined.
  const textIn = (language: LanguageCode) =>
    fillTemplate(shop, offer.template ?? 'FESTIVAL', language, {
      ...paramsIn(shop, offer, language),
      name: readers.get(language)?.[0]?.name,
    });
  // An audience above the limit is reported here and not refused, so the count can exceed `max`;
  // `sendBroadcast` refuses it.
  return {
    count: audience.length,
    byLanguage: Object.fromEntries([...readers].map(([language, list]) => [language, list.length])),
    texts: Object.fromEntries(LANGUAGE_CODES.map((language) => [language, textIn(language)])),
    sample: audience.slice(0, SAMPLE_SIZE).map(({ name }) => ({ name })),
    tooMany: audience.length > MAX_AUDIENCE,
    max: MAX_AUDIENCE,
    mode: shop.settings.whatsappMode,
  };
}

/** Nothing here waits for a provider, so the whole offer is sent within its request. */
export function sendBroadcast(shop: ShopContext, offer: BroadcastFields & { id: string }): Broadcast {
  requireMessage(offer);
  const audience = audienceOf(shop, offer);
  const { length: total } = audience;
  // Both refusals come before the first message, so an offer is never cut off at the limit after
  // part of it has gone out. Exactly 2000 customers are still accepted.
  if (total === 0) throw refusal('BROADCAST_NO_AUDIENCE');
  if (total > MAX_AUDIENCE) throw refusal('BROADCAST_TOO_MANY', { count: total, max: MAX_AUDIENCE });

  // This `map` does the sending, one message for each customer in order of name, and keeps the
  // resulting modes for the counts below.
  const modes = audience.map((customer) => {
    const params = paramsIn(shop, offer, languageOf(shop, customer));
    const about = { customerId: customer.id, refType: 'broadcast', refId: offer.id };
    return sendMessage(shop, { template: offer.template ?? 'FESTIVAL', params, ...about }).mode;
  });
  const count = (wanted: MessageSendResult['mode']) => modes.filter((mode) => mode === wanted).length;
  const progress = {
    id: offer.id,
    total,
    apiSent: count('API'),
    shareLinks: count('SHARE'),
    skipped: count('SKIPPED'),
    failed: 0,
  };
  const { whatsappMode: mode } = shop.settings;
  audit(shop, 'BROADCAST_SEND', { name: offer.title ?? offer.occasion, count: total, mode }, { entityId: offer.id });
  // The loop has ended by now, so both events carry the same final figures.
  shop.emit('broadcast.progress', progress);
  shop.emit('broadcast.done', progress);
  return broadcasts.insert(shop, {
    ...offer,
    ...progress,
    mode,
    status: 'DONE',
    createdAt: shop.now,
    createdByName: shop.staff.name,
  });
}

export function broadcastDetail(shop: ShopContext, broadcastId: string): BroadcastDetail {
  const broadcast = broadcasts.get(shop, broadcastId);
  // The log gives a status for each message but no mode here, so a skipped one is shown as SKIPPED
  // and the others take the mode the broadcast was sent in.
  const messages = messageLog.list(shop, { where: { refType: 'broadcast', refId: broadcastId } });
  return {
    broadcast,
    messages: messages.map(({ id, customerName: name, phone, waLink, status }) => ({
      id,
      name,
      phone,
      waLink,
      status,
      mode: status === 'SKIPPED' ? 'SKIPPED' : broadcast.mode,
    })),
  };
}
