/*
 * Offers a document's customer a WhatsApp message and acts on what the server answers. A press
 * sends at once if a customer or a phone number is known, and otherwise opens a dialog for the
 * number. Both ways end in `share`, which reports a sent message, hands a link over to WhatsApp,
 * asks for a number or warns that nothing was sent.
 */
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import { isWholeMobile } from '@mirvo/domain/identifiers.ts';
import Button, { type ButtonProps } from '@mui/material/Button';
import { useState } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingErrorAlert } from '#topics/billing/BillingErrorAlert.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { sendMessage } from './api.ts';
import { useWhatsAppHandOver } from './sending.tsx';
import { WhatsAppButton } from './WhatsAppButton.tsx';

interface Props
  extends
    Pick<MessageSendRequest, 'template' | 'params' | 'refType' | 'refId' | 'customerId'>,
    Pick<ButtonProps, 'fullWidth' | 'variant'> {
  /**
   * Used only when there is no `customerId`.
   */
  phone?: string | null;
}

/** Sends a document to its customer, and asks for the mobile number when the document has none. */
export function WhatsAppShareButton({ phone, customerId, fullWidth, variant = 'outlined', ...message }: Props) {
  const t = useT();
  const { handOver, dialog } = useWhatsAppHandOver();
  const [asking, setAsking] = useState(false);

  // Asks for a number only if none was given. A customer whose record has no valid number leads to
  // the dialog; the typed number then arrives as `to`, and a second INVALID_PHONE ends in a
  // warning instead of asking again. Errors are left to the caller: `press` shows a toast, the
  // dialog an alert.
  async function share(to: string | undefined): Promise<void> {
    const answer = await sendMessage({ ...message, customerId: customerId ?? undefined, to });
    if (answer.mode === 'API') showToast(t('billing.share.sent'));
    else if (answer.waLink) handOver(answer.waLink, answer);
    else if (answer.reason === 'INVALID_PHONE' && !to) setAsking(true);
    else showToast(t('billing.share.skipped'), 'warning');
  }

  function press() {
    // Returns no promise here, so the button stays enabled behind the dialog; the promise below
    // keeps it disabled while sending.
    if (!phone && !customerId) return setAsking(true);
    // For a customer on file the server takes the number from the record.
    return share(customerId ? undefined : (phone ?? undefined)).catch((error: unknown) =>
      showToast(billingErrorText(error), 'error'),
    );
  }

  return (
    <>
      <WhatsAppButton variant={variant} fullWidth={fullWidth} onClick={press} />
      {asking && <MobileDialog onSend={share} onClose={() => setAsking(false)} />}
      {dialog}
    </>
  );
}

/**
 * Mounted only while asking, so it starts with an empty number each time.
 */
function MobileDialog({ onSend, onClose }: { onSend: (mobile: string) => Promise<void>; onClose: () => void }) {
  const t = useT();
  const [mobile, setMobile] = useState('');
  const send = usePosting(() => onSend(mobile), { inline: true, onSuccess: onClose });
  useTypeAhead(send.busy && 'answer');
  // Holds back both the button and the form's submit, so an unfinished number is not sent.
  const isComplete = isWholeMobile(mobile);
  return (
    <AppDialog
      title={t('billing.share.title')}
      maxWidth="xs"
      compact
      onClose={onClose}
      onSubmit={() => isComplete && void send.run()}
      actions={
        <>
          <Button onClick={onClose}>{t('common.cancel')}</Button>
          <Button type="submit" variant="contained" color="success" disabled={!isComplete} loading={send.busy}>
            {t('billing.share.send')}
          </Button>
        </>
      }
    >
      <PhoneInput mobileOnly label={t('common.mobile')} autoFocus value={mobile} onChange={setMobile} />
      <BillingErrorAlert error={send.error} />
    </AppDialog>
  );
}
