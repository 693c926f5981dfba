import type { MessageSendRequest, MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { useState } from 'react';
import { openExternalUrl } from '#platform/links.ts';
import { t, tOr } from '#platform/messages.ts';
import { showErrorToast, showToast } from '#platform/toast.ts';
import { markMessageShared, sendMessage } from './api.ts';
import { ReadyMessageDialog } from './ReadyMessageDialog.tsx';

type Answer = Pick<MessageSendResult, 'mode'> & Partial<MessageSendResult>;

function warn(message: string): false {
  showToast(message, 'warning');
  return false;
}

/** Opens a finished message in WhatsApp, for the person to send. The screen places `dialog` once. */
export function useWhatsAppHandOver() {
  const [blocked, setBlocked] = useState<{ link: string; text: string } | null>(null);

  function handOver(link: string, { logId, text }: Answer): void {
    if (logId) markMessageShared(logId).catch(() => undefined);
    if (!openExternalUrl(link)) setBlocked({ link, text: text ?? '' });
  }

  return { handOver, dialog: blocked && <ReadyMessageDialog {...blocked} onClose={() => setBlocked(null)} /> };
}

function useSender(hasRecipient: (request: MessageSendRequest) => boolean) {
  const { handOver, dialog } = useWhatsAppHandOver();

  /** Acts on the server's answer. True when the message went out or was handed to WhatsApp. */
  function handle(answer: Answer | null | undefined): boolean {
    if (!answer) return warn(t('money.wa.noPhone'));
    if (answer.mode === 'API') showToast(t('money.wa.sent'));
    else if (answer.mode !== 'SKIPPED' && answer.waLink) handOver(answer.waLink, answer);
    else return warn(tOr(`money.wa.skip.${answer.reason}`, t('money.wa.skip.INVALID_PHONE')));
    return true;
  }

  /** Never rejects: a failure shows as a toast and answers false. */
  async function send(request: MessageSendRequest | null | undefined): Promise<boolean> {
    if (!request || !hasRecipient(request)) return warn(t('money.wa.noPhone'));
    try {
      return handle(await sendMessage(request));
    } catch (error) {
      showErrorToast(error);
      return false;
    }
  }

  return { handle, send, dialog };
}

/** For a screen that knows the mobile number, or that gets the answer from a request of its own. */
export const useHandleWhatsAppResult = () => useSender(({ to }) => Boolean(to));

/** For a screen that may know only the customer, whose number the server then looks up. */
export const useMakeWhatsAppSender = () => useSender(({ to, customerId }) => Boolean(to || customerId));
