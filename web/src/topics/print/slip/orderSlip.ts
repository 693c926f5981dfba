/*
 * Prints the slip a customer takes away for a specially ordered pair, and works out the money
 * figures on it. `orderMoney` turns the stored total, advance and balance into separate figures.
 * The slip then prints those that are above zero, plus the balance where there is one. The
 * calculation is exported apart from the HTML, so it can be used and tested without printing.
 */
import type { SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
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

/**
 * Each entry holds its texts in the same language order: English, Hindi, Bengali, Tamil,
 * Malayalam. Entries here replace shared ones of the same name, as they come after the spread.
 */
const ORDER_SLIP_TEXTS = {
  ...SLIP_LABELS,
  title: ['ORDER SLIP', 'ऑर्डर पर्ची', 'অর্ডার স্লিপ', 'ஆர்டர் சீட்டு', 'ഓർഡർ സ്ലിപ്പ്'],
  item: ['Ordered', 'ऑर्डर', 'অর্ডার', 'ஆர்டர்', 'ഓർഡർ'],
  expected: ['Expected by', 'कब तक आएगा', 'কবে আসবে', 'வரும் நாள்', 'വരുന്ന തീയതി'],
  spent: ['Used or given back', 'ख़र्च या वापस', 'খরচ বা ফেরত', 'செலவானது / திருப்பியது', 'ചെലവായത് / തിരികെ നൽകിയത്'],
  otherPaid: ['Also paid', 'इसके अलावा दिया', 'এ ছাড়া দেওয়া', 'இது தவிர செலுத்தியது', 'ഇതുകൂടാതെ അടച്ചത്'],
  leftOver: [
    "To customer's advance",
    'ग्राहक के अग्रिम में जमा',
    'গ্রাহকের অগ্রিমে জমা',
    'வாடிக்கையாளர் முன்பணத்தில் வரவு',
    'കസ്റ്റമറുടെ അഡ്വാൻസിൽ ചേർത്തത്',
  ],
  rate: ['Price per pair', 'दाम प्रति जोड़ी', 'প্রতি জোড়ার দাম', 'ஒரு ஜோடி விலை', 'ഒരു ജോഡിയുടെ വില'],
  keep: [
    'We will message you when your pair arrives. Please bring this slip.',
    'जोड़ी आते ही आपको संदेश भेजेंगे। यह पर्ची साथ लाएँ।',
    'জুতো এলে আপনাকে মেসেজ করব। এই স্লিপ সঙ্গে আনবেন।',
    'ஜோடி வந்ததும் செய்தி அனுப்புவோம். இந்தச் சீட்டைக் கொண்டு வாருங்கள்.',
    'ജോഡി വന്നാൽ മെസേജ് അയക്കാം. ഈ സ്ലിപ്പ് കൊണ്ടുവരൂ.',
  ],
} satisfies LabelTable;

interface OrderMoney {
  total?: number;
  advance: number;
  /** What other bills or a refund have taken of the advance. */
  spent?: number;
  /** Other money that the shop holds of the customer. */
  otherPaid?: number;
  leftOver?: number;
  balance?: number;
}

/** What an order's page and slip say of its money, in figures that add up. */
export function orderMoney({ order, advanceKept }: SpecialOrderView): OrderMoney {
  const { status, total, balance, advanceTotal: advance } = order;
  // `advanceKept` is what remains with the customer as advance. Of 500 with 300 kept, 200 was
  // spent and 300 is left over. When it is null, nothing is known of the advance, so `spent`
  // becomes 0 and only the advance itself is shown.
  if (status === 'CANCELLED')
    return { advance, spent: advance - (advanceKept ?? advance), leftOver: advanceKept ?? undefined };
  // Any other closed order, such as a delivered one, shows just its total and advance, with no
  // balance line.
  if (!isSpecialOrderOpen(status)) return { total, advance };
  // `total - balance` is what still counts as paid towards the order. With a total of 2000 and a
  // balance of 1700 that is 300, so 200 of the 500 advance went elsewhere. A negative result means
  // more was paid than the advance: a balance of 0 gives -1500, hence 1500 paid besides.
  const spent = advance - (total - balance);
  // With no price yet, a negative balance is simply the advance still held. Returning here keeps
  // it from being shown as left over: an advance of 500 and a balance of -400 give only 100 spent.
  if (total === 0) return { advance, spent };
  // `spent` and `otherPaid` are opposites, and `leftOver` is the balance with its sign turned, so
  // some of these may be negative. Callers must show only those above zero. For a total of 300 and
  // a balance of -200, `leftOver` is 200 and the balance is held at 0.
  return { total, advance, spent, otherPaid: -spent, leftOver: -balance, balance: Math.max(0, balance) };
}

function orderSlipHtml(view: SpecialOrderView, shop: SlipShop, { paper, lang }: SlipOptions): string {
  const label = labelsIn(ORDER_SLIP_TEXTS, lang);
  const { order } = view;
  // `balance` gets no default, because a missing balance hides the line whereas 0 is printed to
  // show that nothing is due.
  const { total = 0, advance, spent = 0, otherPaid = 0, leftOver = 0, balance } = orderMoney(view);
  return slipDocument(paper, lang, `${label('title')} ${order.number}`, [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('title'), lang, order.status === 'CANCELLED'),
    slipBarcode(order.number, paper, 40, false),
    slipKeyValueTable([
      [label('no'), order.number],
      [label('date'), formatSlipDate(order.date, lang)],
      [label('customer'), order.customerName],
      [label('phone'), order.customerPhone],
      [label('item'), order.item],
      [label('qty'), `${order.qty} ${label('pairs')}`],
      order.price > 0 && [label('rate'), printRupees(order.price)],
      [label('expected'), formatSlipDate(order.expectedDate, lang)],
    ]),
    slipTotals([
      total > 0 && [label('total'), printRupees(total)],
      [label('advance'), printRupees(advance)],
      spent > 0 && [label('spent'), printRupees(spent)],
      otherPaid > 0 && [label('otherPaid'), printRupees(otherPaid)],
      leftOver > 0 && [label('leftOver'), printRupees(leftOver)],
      balance !== undefined && [label('balance'), printRupees(balance), 'b'],
    ]),
    slipNote(label('note'), order.note),
    slipSignatures(label('sign'), signedBy(label('forShop'), order.staffName)),
    block('foot', isSpecialOrderOpen(order.status) && label('keep')),
  ]);
}

/**
 * The same paper size goes into the document and to the print service, so the layout matches what
 * is printed on.
 */
export const printOrderSlip = (view: SpecialOrderView, shop: SlipShop, options: SlipOptions) =>
  printDocument(orderSlipHtml(view, shop, options), { paper: options.paper });
