/** WhatsApp's click-to-chat link. Without a usable number WhatsApp asks whom to send the text to. */
export function whatsAppChatLink(phone: string | null | undefined, text: string): string {
  const digits = phone?.replace(/\D/g, '') ?? '';
  const international = digits.length === 10 ? `91${digits}` : digits;
  return `https://wa.me/${digits.length < 10 ? '' : international}?text=${encodeURIComponent(text)}`;
}
