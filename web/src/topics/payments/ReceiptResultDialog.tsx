import { formatRupees } from '@mirvo/domain/money.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { printMoneyReceipt, type MoneyReceiptDocument } from '#topics/print/printSlips.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { whatsAppTemplateLanguage } from '#topics/whatsapp/api.ts';
import { useHandleWhatsAppResult } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

export interface ReceiptResult extends MoneyReceiptDocument {
  title: string;
  /** Without one no WhatsApp copy is offered. */
  phone?: string | null;
  customerId?: string | null;
  /** The customer's language. */
  language?: string | null;
}

/** Shows a receipt that has just been saved, to be printed or sent. Open while there is a value. */
export function ReceiptResultDialog({ value, onClose }: { value: ReceiptResult | null; onClose: () => void }) {
  const t = useT();
  const printSlip = useSlipPrint();
  const whatsApp = useHandleWhatsAppResult();
  if (!value) return whatsApp.dialog;
  const { number, partyName, total, against, balances, phone } = value;

  const share = () =>
    whatsApp.send({
      template: 'RECEIPT',
      to: phone,
      params: { name: partyName ?? '', number, amount: formatRupees(total) },
      language: whatsAppTemplateLanguage(value.language),
      refType: 'receipt',
      customerId: value.customerId ?? null,
    });
  const print = () => printSlip((shop, options) => printMoneyReceipt(value, shop, options));

  return (
    <AppDialog
      title={value.title}
      maxWidth="xs"
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('common.close')}</Button>
          {phone && <WhatsAppButton onClick={share} />}
          <Button variant="contained" startIcon={<PrintOutlinedIcon />} onClick={() => void print()} autoFocus>
            {t('common.print')}
          </Button>
        </>
      }
    >
      <DefinitionList
        rows={[
          [t('customers.money.voucherNo'), number],
          [t('common.date'), formatDate(value.date)],
          [t('money.party'), partyName],
          against && [t('money.against'), against],
          [t('common.amount'), <MoneyText key="total" value={total} bold size={18} />],
          balances?.UDHAAR != null && [t('customers.acc.UDHAAR'), formatRupees(balances.UDHAAR)],
          Boolean(balances?.ADVANCE) && [t('customers.acc.ADVANCE'), formatRupees(balances?.ADVANCE)],
        ]}
      />
      {whatsApp.dialog}
    </AppDialog>
  );
}
