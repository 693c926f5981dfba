/**
 * WhatsApp's click-to-chat link. Without a usable number WhatsApp asks whom to send the text to. A text that was cut to
 * length may end in half an emoji, which no link can carry.
 */
export function whatsAppChatLink(phone: string | null | undefined, text: string): string {
  const digits = phone?.replace(/\D/g, '') ?? '';
  const international = digits.length === 10 ? `91${digits}` : digits;
  return `https://wa.me/${digits.length < 10 ? '' : international}?text=${encodeURIComponent(text.toWellFormed())}`;
}
