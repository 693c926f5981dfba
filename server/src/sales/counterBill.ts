import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { grantedBy } from '#approvals/askForApproval.ts';
import { bringSizeBack } from '#articles/variantEdits.ts';
import type { takeNumber } from '#core/numbering.ts';
import { bookOnce } from '#core/once.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { textsIn } from '#imports/words.ts';
import { notifyOwner } from '#push/notify.ts';
import { putBackCounted } from '#stockAudits/lateSales.ts';
import { nextBillNumber, possibleDay, takeProposedNumber, voidNumber } from './billNumbers.ts';
import { forgetHold } from './holds.ts';
import { savedInvoice } from './invoiceViews.ts';
import { withLostRecords } from './lostRecords.ts';
import { timeOfSale, quoteOffline } from './offlineQuote.ts';
import { postSale } from './postSale.ts';
import type { StoredInvoice } from './records.ts';

const BOOKED_UNASKED = {
  en: 'Made offline, so booked without approval',
  hi: 'ऑफ़लाइन बना, इसलिए मंज़ूरी के बिना दर्ज हुआ',
  bn: 'অফলাইনে তৈরি, তাই অনুমোদন ছাড়াই নথিভুক্ত হয়েছে',
  ta: 'ஆஃப்லைனில் போடப்பட்டதால் ஒப்புதல் இல்லாமல் பதிவானது',
  ml: 'ഓഫ്‌ലൈനിൽ ഉണ്ടാക്കിയതിനാൽ അനുമതിയില്ലാതെ രേഖപ്പെടുത്തി',
};

const ON_CLOSED_DAY = {
  en: 'It changes a day that was closed already',
  hi: 'इससे पहले ही बंद हो चुका दिन बदल गया',
  bn: 'এতে আগেই বন্ধ হওয়া একটি দিন বদলে গেছে',
  ta: 'ஏற்கனவே முடித்த நாளின் கணக்கு இதனால் மாறியது',
  ml: 'നേരത്തേ അടച്ച ദിവസത്തെ കണക്ക് ഇതോടെ മാറി',
};

/** The counter asks for what it knows to need the owner. The rest comes out when the customer has gone. */
function tellOwner(shop: ShopContext, { number, cashierName, date }: StoredInvoice): void {
  const needs = shop.waiveApprovals();
  const { language } = shop.settings;
  const { kinds } = textsIn(language).approvals;
  const reasons = needs.map((need) =>
    [kinds[need.kind], grantedBy({ kind: need.kind, payload: need })].filter(Boolean).join(': '),
  );
  if (needs.length > 0) reasons.unshift(BOOKED_UNASKED[language]);
  if (date <= (shop.profile.lastDayClosed ?? '') && !shop.staff.isOwner) reasons.push(ON_CLOSED_DAY[language]);
  if (reasons.length === 0) return;
  // Whose name the bill bears is only the device's word.
  const sender = shop.staff.name === cashierName ? '' : ` (${shop.staff.name})`;
  notifyOwner(shop, 'LATE_BILL', { title: `${number} · ${cashierName}${sender}`, body: reasons.join('. ') });
}

/** `day` is when it can have been made, going by the `date` on its paper. */
export function postOffline(
  asker: ShopContext,
  sale: PaidSale,
  { numbering, date, day }: { numbering: ReturnType<typeof takeNumber>; date: string; day: string },
) {
  const { soldAt, asMade } = sale;
  asker.bookAfterTheFact();
  const cashier = staffMembers.find(asker, asMade?.cashierId);
  // The owner may have signed in since, who may do more than the person who made the bill.
  const shop = cashier && asker.staff.isOwner ? asker.as(cashier) : asker;
  const known = withLostRecords(shop, sale);
  // The pair has left the shop, so its size was retired by mistake.
  for (const line of known.lines) bringSizeBack(shop, line);
  const quote = quoteOffline(shop, known, day);
  const time = timeOfSale(sale, day);
  for (const { pair, qty, bucket } of quote.lines)
    if (bucket === 'GOOD') putBackCounted(shop, { pair, qty, locationId: quote.locationId, ...time });
  // The paper's date stands if it belongs into the same month's returns.
  const printed = date < day && date.slice(0, 7) === day.slice(0, 7) ? date : day;
  const booked = postSale(shop, known, { quote: { ...quote, date: printed }, numbering, soldAt, cashier });
  tellOwner(shop, booked.invoice);
  return booked;
}

function post(shop: ShopContext, sale: PaidSale): void {
  forgetHold(shop, sale.id);
  const { proposedSerial, date = shop.today } = sale;
  if (proposedSerial === undefined) {
    if (!shop.settings.lines.retail) throw refusal('LINE_OFF', { line: 'retail' });
    if (date !== shop.today) throw refusal('BACKDATE_NOT_ALLOWED');
    postSale(shop, sale);
    return;
  }
  const numbering = takeProposedNumber(shop, { serial: proposedSerial, prefix: sale.prefix, date });
  postOffline(shop, sale, { numbering, date, day: possibleDay(shop, date) });
}

/**
 * When the answer to an online save is lost, the counter sends the same bill again as an offline one. What that adds or
 * drops is left out of the comparison with the first.
 */
export function postOnce(shop: ShopContext, sale: PaidSale, book: () => void): void {
  const { date: _date, proposedSerial: _serial, prefix: _prefix, expectTotal: _total, ...rest } = sale;
  const { couponCode: _coupon, soldAt: _soldAt, asMade: _asMade, ...contents } = rest;
  bookOnce(shop, sale.id, ['invoice', contents], book);
}

/** Saves a bill from the counter, once. */
export function saveCounterBill(shop: ShopContext, sale: PaidSale): SavedInvoice {
  const { date = shop.today, proposedSerial, prefix } = sale;
  postOnce(shop, sale, () => post(shop, sale));
  const saved = savedInvoice(shop, sale.id);
  // The device drew a second number for a bill that had one. Left open, it would hold up every bill behind it.
  if (proposedSerial === nextBillNumber(shop, date).next)
    voidNumber(shop, { serial: proposedSerial, prefix, date, reason: `= ${saved.invoice.number}` });
  return saved;
}
