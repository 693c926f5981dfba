/*
 * Supplies the words that slips have in common and writes dates in the slip's language. Each row
 * holds its texts in the order English, Hindi, Bengali, Tamil, Malayalam, and findLabel picks by
 * language, so a text in the wrong position prints on the wrong slips. formatSlipDate takes its
 * month names from the second table and works on the date's text alone, without a Date object.
 */
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { findLabel, type LabelTable } from '../labels.ts';

/** The words that most slips need. A slip's own table starts by spreading this one. */
export const SLIP_LABELS = {
  no: ['No.', 'नं.', 'নং', 'எண்', 'നമ്പർ'],
  date: ['Date', 'तारीख़', 'তারিখ', 'தேதி', 'തീയതി'],
  customer: ['Customer', 'ग्राहक', 'গ্রাহক', 'வாடிக்கையாளர்', 'കസ്റ്റമർ'],
  phone: ['Mobile', 'मोबाइल', 'মোবাইল', 'மொபைல்', 'മൊബൈൽ'],
  total: ['Total', 'कुल', 'মোট', 'மொத்தம்', 'ആകെ'],
  advance: ['Advance paid', 'अग्रिम जमा', 'অগ্রিম জমা', 'முன்பணம்', 'അഡ്വാൻസ്'],
  balance: ['Balance to pay', 'बाकी देना है', 'বাকি দিতে হবে', 'மீதி தொகை', 'ബാക്കി തുക'],
  gstin: ['GSTIN', 'GSTIN', 'GSTIN', 'GSTIN', 'GSTIN'],
  article: ['Article', 'आर्टिकल', 'আর্টিকেল', 'ஆர்ட்டிகிள்', 'ആർട്ടിക്കിൾ'],
  colour: ['Colour', 'रंग', 'রং', 'நிறம்', 'നിറം'],
  size: ['Size', 'साइज़', 'সাইজ', 'அளவு', 'സൈസ്'],
  qty: ['Qty', 'संख्या', 'সংখ্যা', 'எண்ணிக்கை', 'എണ്ണം'],
  pairs: ['Pairs', 'जोड़ी', 'জোড়া', 'ஜோடி', 'ജോഡി'],
  note: ['Note', 'टिप्पणी', 'মন্তব্য', 'குறிப்பு', 'കുറിപ്പ്'],
  sign: ['Customer', 'ग्राहक', 'গ্রাহক', 'வாடிக்கையாளர்', 'കസ്റ്റമർ'],
  forShop: ['For the shop', 'दुकान की ओर से', 'দোকানের পক্ষে', 'கடை சார்பில்', 'കടയ്ക്കു വേണ്ടി'],
  supplier: ['Supplier', 'सप्लायर', 'সাপ্লায়ার', 'சப்ளையர்', 'സപ്ലയർ'],
  value: ['Value', 'मूल्य', 'মূল্য', 'மதிப்பு', 'മൂല്യം'],
  cancelled: ['CANCELLED', 'रद्द', 'বাতিল', 'ரத்து செய்யப்பட்டது', 'റദ്ദാക്കി'],
  price: ['Price', 'दाम', 'দাম', 'விலை', 'വില'],
} satisfies LabelTable;

/**
 * Keys are two-digit strings because they are matched against the month cut out of the date text:
 * '04' is found, '4' would not be.
 */
const SLIP_MONTHS = {
  '01': ['Jan', 'जन॰', 'জানু', 'ஜன.', 'ജനു.'],
  '02': ['Feb', 'फ़र॰', 'ফেব্রু', 'பிப்.', 'ഫെബ്രു.'],
  '03': ['Mar', 'मार्च', 'মার্চ', 'மார்.', 'മാർച്ച്'],
  '04': ['Apr', 'अप्रैल', 'এপ্রিল', 'ஏப்.', 'ഏപ്രി.'],
  '05': ['May', 'मई', 'মে', 'மே', 'മേയ്'],
  '06': ['Jun', 'जून', 'জুন', 'ஜூன்', 'ജൂൺ'],
  '07': ['Jul', 'जुल॰', 'জুলাই', 'ஜூலை', 'ജൂലൈ'],
  '08': ['Aug', 'अग॰', 'আগস্ট', 'ஆக.', 'ഓഗ.'],
  '09': ['Sep', 'सित॰', 'সেপ্টে', 'செப்.', 'സെപ്റ്റം.'],
  '10': ['Oct', 'अक्टू॰', 'অক্টো', 'அக்.', 'ഒക്ടോ.'],
  '11': ['Nov', 'नव॰', 'নভে', 'நவ.', 'നവം.'],
  '12': ['Dec', 'दिस॰', 'ডিসে', 'டிச.', 'ഡിസം.'],
} satisfies LabelTable;

/** "07 Apr 2026". An instant is cut to the date it is written with. */
export function formatSlipDate(date: string | null | undefined, lang: PrintLanguage): string {
  // Lets callers pass an optional date straight through, such as a promised date that was not
  // agreed.
  if (!date) return '';
  // '2026-04-07T20:15:00Z' is cut to '2026-04-07'. No time zone is applied, so the day stays the
  // one written in the text.
  const [year, month, day] = date.slice(0, 10).split('-');
  // An unlisted month falls back to its own digits: '2026-13-01' gives '01 13 2026'.
  return [day, findLabel(SLIP_MONTHS, month, lang) ?? month, year].join(' ');
}
