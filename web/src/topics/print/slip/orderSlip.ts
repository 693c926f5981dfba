import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { isSpecialOrderOpen } from '@mirvo/domain/crm.ts';
import { slipBarcode } from '../barcodes.ts';
import { printRupees } from '../format.ts';
import { block } from '../html.ts';
import { labelsIn, type LabelTable } from '../labels.ts';
import { printDocument } from '../printService.ts';
import {
  signedBy,
  slipDocument,
  slipKeyValueTable,
  slipNote,
  slipShopHeader,
  slipSignatures,
  slipTitle,
  slipTotals,
  type SlipOptions,
  type SlipShop,
} from './slipKit.ts';
import { formatSlipDate, SLIP_LABELS } from './slipLabels.ts';

const ORDER_SLIP_TEXTS = {
  ...SLIP_LABELS,
  title: ['ORDER SLIP', 'ऑर्डर पर्ची', 'অর্ডার স্লিপ', 'ஆர்டர் சீட்டு', 'ഓർഡർ സ്ലിപ്പ്'],
  item: ['Ordered', 'ऑर्डर', 'অর্ডার', 'ஆர்டர்', 'ഓർഡർ'],
  expected: ['Expected by', 'कब तक आएगा', 'কবে আসবে', 'வரும் நாள்', 'വരുന്ന തീയതി'],
  spent: ['Used or given back', 'ख़र्च या वापस', 'খরচ বা ফেরত', 'செலவானது / திருப்பியது', 'ചെലവായത് / തിരികെ നൽകിയത്'],
  otherPaid: ['Also paid', 'इसके अलावा दिया', 'এ ছাড়া দেওয়া', 'இது தவிர செலுத்தியது', 'ഇതുകൂടാതെ അടച്ചത്'],
  rate: ['Price per pair', 'दाम प्रति जोड़ी', 'প্রতি জোড়ার দাম', 'ஒரு ஜோடி விலை', 'ഒരു ജോഡിയുടെ വില'],
  keep: [
    'We will message you when your pair arrives. Please bring this slip.',
    'जोड़ी आते ही आपको संदेश भेजेंगे। यह पर्ची साथ लाएँ।',
    'জুতো এলে আপনাকে মেসেজ করব। এই স্লিপ সঙ্গে আনবেন।',
    'ஜோடி வந்ததும் செய்தி அனுப்புவோம். இந்தச் சீட்டைக் கொண்டு வாருங்கள்.',
    'ജോഡി വന്നാൽ മെസേജ് അയക്കാം. ഈ സ്ലിപ്പ് കൊണ്ടുവരൂ.',
  ],
} satisfies LabelTable;

/** What other bills or a refund have taken of an order's advance. */
export const spentOfAdvance = ({ total, balance, advanceTotal }: SpecialOrder): number =>
  advanceTotal - (total - balance);

/** What else has been paid for an open order: other money that the shop holds of the customer, or a bill for some of its pairs. */
export const paidBesidesAdvance = (order: SpecialOrder): number =>
  isSpecialOrderOpen(order.status) ? Math.max(0, -spentOfAdvance(order)) : 0;

function orderSlipHtml(order: SpecialOrder, shop: SlipShop, { paper, lang }: SlipOptions): string {
  const label = labelsIn(ORDER_SLIP_TEXTS, lang);
  const cancelled = order.status === 'CANCELLED';
  const spent = spentOfAdvance(order);
  const paidBesides = paidBesidesAdvance(order);
  const isPriced = order.price > 0;
  return slipDocument(paper, lang, `${label('title')} ${order.number}`, [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('title'), lang, cancelled),
    slipBarcode(order.number, paper, 40, false),
    slipKeyValueTable([
      [label('no'), order.number],
      [label('date'), formatSlipDate(order.date, lang)],
      [label('customer'), order.customerName],
      [label('phone'), order.customerPhone],
      [label('item'), order.item],
      [label('qty'), `${order.qty} ${label('pairs')}`],
      isPriced && [label('rate'), printRupees(order.price)],
      [label('expected'), formatSlipDate(order.expectedDate, lang)],
    ]),
    slipTotals([
      isPriced && [label('total'), printRupees(order.total)],
      [label('advance'), printRupees(order.advanceTotal)],
      spent > 0 && [label('spent'), printRupees(spent)],
      paidBesides > 0 && [label('otherPaid'), printRupees(paidBesides)],
      isPriced && [label('balance'), printRupees(Math.max(0, order.balance)), 'b'],
    ]),
    slipNote(label('note'), order.note),
    slipSignatures(label('sign'), signedBy(label('forShop'), order.staffName)),
    block('foot', isSpecialOrderOpen(order.status) && label('keep')),
  ]);
}

export const printOrderSlip = (order: SpecialOrder, shop: SlipShop, options: SlipOptions) =>
  printDocument(orderSlipHtml(order, shop, options), { paper: options.paper });
