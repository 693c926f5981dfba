import { mobileDigits } from './identifiers.ts';

/**
 * WhatsApp's click-to-chat link. Without a usable number WhatsApp asks whom to send the text to. A text that was cut to
 * length may end in half an emoji, which no link can carry.
 */
export function whatsAppChatLink(phone: string | null | undefined, text: string): string {
  const number = mobileDigits(phone ?? '');
  const [, abroad = ''] = /^(?:\+|00)(\d{8,})$/.exec(number) ?? [];
  return `https://wa.me/${/^\d{10}$/.test(number) ? `91${number}` : abroad}?text=${encodeURIComponent(text.toWellFormed())}`;
}
