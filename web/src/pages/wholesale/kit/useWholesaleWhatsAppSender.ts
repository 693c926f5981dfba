import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import { useT } from '#platform/messages.ts';
import { showErrorToast, showToast } from '#platform/toast.ts';
import { sendMessage } from '#topics/whatsapp/api.ts';
import { useWhatsAppHandOver } from '#topics/whatsapp/sending.tsx';

/** Sends a template to a party, or opens it in WhatsApp. The screen places `dialog` once; `send` never rejects. */
export function useWholesaleWhatsAppSender() {
  const t = useT();
  const { handOver, dialog } = useWhatsAppHandOver();

  async function send(request: MessageSendRequest): Promise<void> {
    try {
      const answer = await sendMessage(request);
      if (answer.mode === 'API') showToast(t('wholesale.wa.sent'));
      else if (answer.waLink) handOver(answer.waLink, answer);
      else showToast(t('wholesale.wa.skipped'), 'warning');
    } catch (error) {
      showErrorToast(error);
    }
  }

  return { send, dialog };
}
