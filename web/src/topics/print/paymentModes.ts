/*
 * Turns a payment mode's code into the name printed in the paper's language. Both lookups share
 * the money modes, but they search different tables and answer differently for a code their table
 * lacks.
 */
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { findLabel, type LabelTable, translated } from './labels.ts';

const MONEY_MODE_NAMES = {
  CASH: ['Cash', 'नकद', 'নগদ', 'ரொக்கம்', 'പണം'],
  UPI: ['UPI', 'UPI', 'UPI', 'UPI', 'UPI'],
  CARD: ['Card', 'कार्ड', 'কার্ড', 'கார்டு', 'കാർഡ്'],
  BANK: ['Bank', 'बैंक', 'ব্যাংক', 'வங்கி', 'ബാങ്ക്'],
  CHEQUE: ['Cheque', 'चेक', 'চেক', 'காசோலை', 'ചെക്ക്'],
} satisfies LabelTable;

/**
 * Spreading the money table keeps those names alike on slips and bills. UDHAAR is added for bills
 * alone, so the slip lookup prints it as "Other".
 */
const BILL_MODE_NAMES = {
  ...MONEY_MODE_NAMES,
  UDHAAR: ['Udhaar', 'उधार', 'বাকি', 'கடன்', 'കടം'],
  ADVANCE: ['Advance used', 'अग्रिम से', 'অগ্রিম থেকে', 'முன்பணத்திலிருந்து', 'അഡ്വാൻസിൽ നിന്ന്'],
  CREDIT_NOTE: ['Credit note', 'क्रेडिट नोट', 'ক্রেডিট নোট', 'கிரெடிட் நோட்', 'ക്രെഡിറ്റ് നോട്ട്'],
  LOYALTY: ['Points', 'पॉइंट', 'পয়েন্ট', 'புள்ளிகள்', 'പോയിന്റ്'],
  VOUCHER: ['Gift voucher', 'गिफ़्ट वाउचर', 'গিফট ভাউচার', 'பரிசு வவுச்சர்', 'ഗിഫ്റ്റ് വൗച്ചർ'],
} satisfies LabelTable;

const OTHER_MODE = ['Other', 'अन्य', 'অন্য', 'மற்றவை', 'മറ്റുള്ളവ'] as const;

/** On slips, where only money changes hands: any other mode is "Other". */
export function paymentModeLabel(mode: string, lang: PrintLanguage): string {
  return findLabel(MONEY_MODE_NAMES, mode, lang) ?? translated(OTHER_MODE, lang);
}

/** On bills, which are also paid from balances, points and vouchers. */
export function billModeLabel(mode: string, lang: PrintLanguage): string {
  // An unlisted code is printed as it stands, which keeps it recognisable on the bill.
  return findLabel(BILL_MODE_NAMES, mode, lang) ?? mode;
}
