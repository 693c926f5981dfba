import type { MessageTemplate, TemplateText } from '@mirvo/domain/api/messages.ts';
import { isSupportedLanguage, LANGUAGE_CODES, type LanguageCode } from '@mirvo/domain/languages.ts';
import {
  MESSAGE_TEMPLATE_KINDS,
  placeholdersOf,
  renderMessageTemplate,
  type MessageTemplateKind,
} from '@mirvo/domain/messageTemplate.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { bn } from './standardTexts/bn.ts';
import { en } from './standardTexts/en.ts';
import { hi } from './standardTexts/hi.ts';
import { ml } from './standardTexts/ml.ts';
import { ta } from './standardTexts/ta.ts';

export const STANDARD_TEXTS: Record<LanguageCode, Record<MessageTemplateKind, string>> = { en, hi, bn, ta, ml };

/** The shop's own texts, under the id `<kind>/<language>`. */
export const ownTexts = collection<{ id: string; text: string; updatedAt: string; updatedByName: string }>(
  'messageTexts',
);

const paramsOf = (kind: MessageTemplateKind) => placeholdersOf(STANDARD_TEXTS.en[kind]);

/** What is left out where nothing is owed, and must be said where a text says it anyway. */
const NOTHING = formatRupees(0);
const NOTHING_OWED = { amount: NOTHING, balance: NOTHING, creditNote: NOTHING, overdue: NOTHING };

/** The text in use, filled with the values and the shop's name. */
export function fillTemplate(
  shop: ShopContext,
  kind: MessageTemplateKind,
  language: LanguageCode,
  values: Record<string, string | undefined>,
): string {
  const text = ownTexts.find(shop, `${kind}/${language}`)?.text ?? STANDARD_TEXTS[language][kind];
  // What is left to pay for an ordered pair is not always known.
  const otherwise = kind === 'ORDER_READY' ? { balance: '—' } : NOTHING_OWED;
  return renderMessageTemplate(text, { ...values, shop: shop.profile.name }, otherwise);
}

export function listTemplates(shop: ShopContext): MessageTemplate[] {
  const own = ownTexts.byId(shop);
  function textOf(kind: MessageTemplateKind, language: LanguageCode): TemplateText {
    const { text = null, updatedAt = null, updatedByName = null } = own.get(`${kind}/${language}`) ?? {};
    return { default: STANDARD_TEXTS[language][kind], override: text, updatedAt, updatedByName };
  }
  return MESSAGE_TEMPLATE_KINDS.map((template) => ({
    template,
    params: paramsOf(template),
    languages: Object.fromEntries(LANGUAGE_CODES.map((language) => [language, textOf(template, language)])),
  }));
}

/** Stores the shop's own text, or with null goes back to the standard one. */
export function setTemplate(shop: ShopContext, kind: string, language: string, text: string | null): void {
  const template = MESSAGE_TEMPLATE_KINDS.find((known) => known === kind);
  if (!template || !isSupportedLanguage(language)) throw refusal('TEMPLATE_UNKNOWN');
  const accepted = [...paramsOf(template), 'link'];
  const params = placeholdersOf(text ?? '').filter((name) => !accepted.includes(name));
  if (params.length > 0) throw refusal('TEMPLATE_UNKNOWN_PARAM', { params });

  const id = `${template}/${language}`;
  if (text === null) ownTexts.remove(shop, id);
  else ownTexts.put(shop, { id, text, updatedAt: shop.now, updatedByName: shop.staff.name });
  audit(
    shop,
    text === null ? 'MSG_TEMPLATE_RESET' : 'MSG_TEMPLATE_EDIT',
    { template, language },
    { entity: 'settings' },
  );
}
