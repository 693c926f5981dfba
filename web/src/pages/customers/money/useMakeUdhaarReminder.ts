/*
 * Builds the UDHAAR_DUE WhatsApp message for a customer and passes it to the shared sender, whose
 * dialog is handed on to the screen.
 */
import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import { formatDateOrBlank } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { currentLanguage } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { whatsAppTemplateLanguage } from '#topics/whatsapp/api.ts';
import { useHandleWhatsAppResult } from '#topics/whatsapp/sending.tsx';

/** The screen places `dialog` once. */
export function useMakeUdhaarReminder() {
  const { send, dialog } = useHandleWhatsAppResult();
  // remind does not check this itself, so the screen must test it before offering the button.
  const canRemind = useCurrentStaffRights().can('customers', 'create');

  function remind(customer: UdhaarRow['customer'], amount: number, dueDate?: string | null) {
    // When this gives no language, the date is written in the reader's current one, while send
    // still gets the missing value.
    const language = whatsAppTemplateLanguage(customer.language);
    return send({
      template: 'UDHAAR_DUE',
      to: customer.phone,
      params: {
        name: customer.name,
        amount: formatRupees(amount),
        dueDate: formatDateOrBlank(dueDate, language ?? currentLanguage()),
      },
      language,
      refType: 'customer',
      refId: customer.id,
      customerId: customer.id,
    });
  }

  return { remind, canRemind, dialog };
}
