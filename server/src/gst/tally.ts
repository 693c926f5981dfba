/*
 * Turns the shop's records of a period into vouchers for import into Tally. Four readers cover
 * sales, purchases, money and journals, and share one shape, a list of signed postings in paise.
 * Most vouchers are closed by `balanced`, which works out the last ledger's amount from the
 * others; transfers of money balance by their own entries. `tallyXml` puts them together by date
 * and writes the XML, where the signs are turned over.
 */
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { DayBookCategory } from '@mirvo/domain/journals.ts';
import { TRANSFER_REF } from '#accounts/bank.ts';
import { claimsOutsideBooks } from '#claims/records.ts';
import { dayBook } from '#core/dayBook.ts';
import { customerLedger, supplierLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { NOT_IN_XML } from '#core/spreadsheet.ts';
import { customers } from '#customers/records.ts';
import { giftsIn } from '#exchange/moneyInBill.ts';
import { INCENTIVE_REF } from '#incentives/records.ts';
import { grouped } from '#reports/table.ts';
import { invoices } from '#sales/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { inwardDocuments } from './inward.ts';
import { addTax, outwardDocuments } from './outward.ts';

/** A debit is above 0 and a credit below. */
type Posting = [ledger: string, paise: number];

/**
 * The postings of a voucher should add up to 0. `number` and `narration` may be null, and are then
 * left out of the XML.
 */
interface Voucher {
  type: 'Sales' | 'Credit Note' | 'Purchase' | 'Debit Note' | 'Receipt' | 'Payment' | 'Contra' | 'Journal';
  date: string;
  number: string | null;
  narration?: string | null;
  postings: Posting[];
}

const GIFT_VOUCHERS = 'Gift vouchers';
const POINTS = 'Loyalty points';
/** Nobody knows whether it is a loss, or cash that the owner took home. */
const CASH_SHORT_OR_EXTRA = 'Cash short or extra';
/**
 * Leads from the mode of a day book entry to the key of its ledger in the shop's settings.
 */
const MODE_LEDGERS = { CASH: 'cash', UPI: 'upi', CARD: 'card', BANK: 'bank', CHEQUE: 'cheque' } as const;

/** The postings, turned over for a note, and what balances them on the last ledger. */
function balanced(sign: number, postings: Posting[], rest: string): Posting[] {
  // The remainder is worked out before the sign is applied, so a note mirrors a bill exactly. A
  // customer at 1180 with two taxes at -90 leaves -1000 for sales; with sign -1 these become
  // -1180, 90, 90 and 1000.
  const all: Posting[] = [...postings, [rest, -sumOf(postings, ([, paise]) => paise)]];
  return all.map(([ledger, paise]) => [ledger, paise * sign]);
}

function salesVouchers(shop: ShopContext, period: DateRange): Voucher[] {
  const ledgers = shop.settings.tallyLedgers;
  return outwardDocuments(shop, period).map((document) => {
    const { sign, date, number, invoiceId, receiver, total, roundOff, slabs, paid = {} } = document;
    // Tax comes from the slabs, which hold it as the document states it. Adding the items would
    // bring in the same tax a second time.
    const { igst, cgst, sgst } = addTax(slabs);
    const { VOUCHER = 0, LOYALTY = 0 } = paid;
    // The part of the vouchers that was a gift is an expense, not money held for the customer.
    // Loyalty points are taken off because they have a posting of their own.
    const free = VOUCHER && invoiceId ? giftsIn(shop, invoices.get(shop, invoiceId)) - LOYALTY : 0;
    // With a total of 1000, vouchers of 300, of which 100 were free, and points worth 50, the
    // customer owes 650, gift vouchers take 200, expenses 100 and points 50, which makes 1000
    // again.
    const postings: Posting[] = [
      [receiver ?? ledgers.walkIn, total - VOUCHER - LOYALTY],
      [GIFT_VOUCHERS, VOUCHER - free],
      [ledgers.expenses, free],
      [POINTS, LOYALTY],
      [ledgers.igst, -igst],
      [ledgers.cgst, -cgst],
      [ledgers.sgst, -sgst],
      [ledgers.roundOff, -roundOff],
    ];
    return {
      type: sign > 0 ? 'Sales' : 'Credit Note',
      date,
      number,
      // What is left is for the goods, and for freight whether or not it was taxed.
      postings: balanced(sign, postings, ledgers.sales),
    };
  });
}

function purchaseVouchers(shop: ShopContext, period: DateRange): Voucher[] {
  const ledgers = shop.settings.tallyLedgers;
  // The accountant's books go by the day of the paper, whichever return its tax went into.
  return inwardDocuments(shop, period, [{ date: period }]).map(
    ({ sign, date, number, billNo, supplierName, total, eligible, igst, cgst, sgst }) => {
      // Tax that cannot be claimed gets no posting, so it stays in the remainder and becomes part
      // of the cost. A bill of 1180 with tax of 180 debits purchases with 1000 if eligible and
      // with 1180 if not.
      const credit: Posting[] = eligible
        ? [
            [ledgers.inputIgst, igst],
            [ledgers.inputCgst, cgst],
            [ledgers.inputSgst, sgst],
          ]
        : [];
      return {
        type: sign > 0 ? 'Purchase' : 'Debit Note',
        date,
        number,
        narration: billNo,
        postings: balanced(sign, [[supplierName, -total], ...credit], ledgers.purchase),
      };
    },
  );
}

function moneyVouchers(shop: ShopContext, period: DateRange): Voucher[] {
  const ledgers = shop.settings.tallyLedgers;
  // Categories that are missing here fall through to the entry's party, and without one to the
  // walk-in ledger.
  const ownLedgers: Partial<Record<DayBookCategory, string>> = {
    EXPENSE: ledgers.expenses,
    COMMISSION: ledgers.expenses,
    CASH_COUNT: CASH_SHORT_OR_EXTRA,
    VOUCHER: GIFT_VOUCHERS,
  };
  // Nobody charges an incentive to the shop, as a karigar does their wages, so paying it is the expense.
  const ownLedger = ({ refType, category }: DayBookEntry) =>
    refType === INCENTIVE_REF ? ledgers.expenses : ownLedgers[category];
  // Money that comes in debits the ledger of its mode, and money that goes out credits it.
  const money = ({ mode, direction, amount }: DayBookEntry): Posting => [
    ledgers[MODE_LEDGERS[mode]],
    direction === 'IN' ? amount : -amount,
  ];
  const entries = dayBook.list(shop, { where: { date: period } });
  // The entries of a transfer share a `refId` and become one voucher. Anything else is grouped by
  // its own id, so it stands alone.
  return grouped(
    entries,
    ({ id, refType, refId }) => (refType === TRANSFER_REF ? refId : id),
    (own, entry): Voucher => {
      const { refType, direction, partyName, date, refNo, note } = entry;
      const head = { date, number: refNo, narration: note };
      // Nothing is added to balance a transfer: 500 out of cash and 500 into the bank already
      // cancel out. Passing it through `balanced` would bring in a ledger that had no part in it.
      if (refType === TRANSFER_REF) return { ...head, type: 'Contra', postings: own.map(money) };
      return {
        ...head,
        type: direction === 'IN' ? 'Receipt' : 'Payment',
        postings: balanced(1, own.map(money), ownLedger(entry) ?? partyName ?? ledgers.walkIn),
      };
    },
  );
}

/** What suppliers and workers charge or credit without a bill. */
const UNBILLED = ['SCHEME_CREDIT', 'WAGES', 'WAGES_CANCEL', 'JOB_CHARGES', 'JOB_LOSS'];

/** What changes a party's account without a bill or money. */
function journalVouchers(shop: ShopContext, date: DateRange): Voucher[] {
  const { expenses, purchase, walkIn } = shop.settings.tallyLedgers;
  // An amount above 0 debits the party and credits `against`; one below does the opposite.
  const journal = (party: string, paise: number, against: string, day: string, number: string | null): Voucher => {
    return { type: 'Journal', date: day, number, postings: balanced(1, [[party, paise]], against) };
  };
  const [buyers, sellers] = [customers.byId(shop), suppliers.byId(shop)];
  const bounced = customerLedger.entries.list(shop, { where: { date, type: 'BOUNCE_CHARGE' } });
  const unbilled = supplierLedger.entries
    .list(shop, { where: { date } })
    .filter(({ type, refType }) => refType === 'claim' || UNBILLED.includes(type));
  // A bounce charge debits the buyer. The other two are turned over: a supplier's entry of 500
  // credits the supplier and debits purchases, and a claim credits the customer and debits
  // expenses.
  return [
    ...bounced.map((entry) =>
      journal(buyers.get(entry.partyId)?.name ?? walkIn, entry.amount, expenses, entry.date, entry.refNo),
    ),
    ...unbilled.map((entry) =>
      journal(sellers.get(entry.partyId)?.name ?? '', 0 - entry.amount, purchase, entry.date, entry.refNo),
    ),
    ...claimsOutsideBooks(shop, date).map((claim) =>
      journal(claim.customerName ?? walkIn, 0 - claim.amount, expenses, claim.date, claim.number),
    ),
  ];
}

/**
 * One pass replaces the special characters, so the ampersand of a reference just written is not
 * escaped again.
 */
const escaped = (text: string) =>
  text.replace(NOT_IN_XML, '').replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
/**
 * Content goes in as it is, because it may be XML already. Plain text has to come through `field`,
 * which escapes it and leaves out the whole element when there is none.
 */
const element = (name: string, ...content: string[]) => `<${name}>${content.join('')}</${name}>`;
const field = (name: string, text: string | null | undefined) => (text ? element(name, escaped(text)) : '');

/** Tally writes a debit as a negative amount. */
function postingXml([ledger, paise]: Posting): string {
  // A debit of 118000 paise is written as Yes and -1180.00, a credit of the same size as No and
  // 1180.00.
  return element(
    'ALLLEDGERENTRIES.LIST',
    field('LEDGERNAME', ledger),
    field('ISDEEMEDPOSITIVE', paise > 0 ? 'Yes' : 'No'),
    field('AMOUNT', (-paise / 100).toFixed(2)),
  );
}

function voucherXml({ type, date, number, narration, postings }: Voucher): string {
  const head =
    field('DATE', date.replaceAll('-', '')) +
    field('VOUCHERTYPENAME', type) +
    field('VOUCHERNUMBER', number) +
    field('NARRATION', narration);
  // Ledgers that a document does not touch, such as points on a bill paid in cash, have postings
  // of 0. Dropping them leaves the balance as it was.
  const lines = postings.filter(([, paise]) => paise !== 0).map(postingXml);
  return `<TALLYMESSAGE><VOUCHER VCHTYPE="${type}" ACTION="Create">${head}${lines.join('')}</VOUCHER></TALLYMESSAGE>\n`;
}

/** Every sale, return, purchase, movement of money and other change of an account in the period, as vouchers that each balance. */
export function tallyXml(shop: ShopContext, period: DateRange): string {
  // The sort is stable, so within a day sales come first, then purchases, money and journals.
  const vouchers = [salesVouchers, purchaseVouchers, moneyVouchers, journalVouchers]
    .flatMap((read) => read(shop, period))
    .toSorted((a, b) => a.date.localeCompare(b.date));
  const request =
    element('REQUESTDESC', field('REPORTNAME', 'Vouchers')) +
    element('REQUESTDATA', '\n', vouchers.map(voucherXml).join(''));
  const envelope = element(
    'ENVELOPE',
    element('HEADER', field('TALLYREQUEST', 'Import Data')),
    element('BODY', element('IMPORTDATA', request)),
  );
  return `<?xml version="1.0" encoding="UTF-8"?>\n${envelope}\n`;
}
