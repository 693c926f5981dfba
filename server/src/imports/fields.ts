import type { ImportField } from '@mirvo/domain/api/imports.ts';
import type { ImportKindKey } from '@mirvo/domain/imports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { SIDES } from './sides.ts';
import { ALL_TEXTS, plain, wordReader, type Texts } from './words.ts';

export type FieldKey = keyof Texts['imports']['fields'];

/** Each field with the headings that other software gives its column. The field's own label is known without them. */
type Headings = Partial<Record<FieldKey, string>>;

/** How lists shorten the words of their headings. "The amount" and "in rupees" go without saying. */
const SHORT_FORMS: Record<string, string> = {
  addr: 'address',
  amount: '',
  adv: 'advance',
  amt: '',
  art: 'article',
  bal: 'balance',
  cat: 'category',
  catg: 'category',
  cl: 'closing',
  clg: 'closing',
  clr: 'colour',
  clos: 'closing',
  col: 'colour',
  color: 'colour',
  colors: 'colours',
  cr: 'credit',
  cust: 'customer',
  desc: 'description',
  dr: 'debit',
  grp: 'group',
  in: '',
  inr: '',
  itm: 'item',
  ltd: 'limit',
  mob: 'mobile',
  no: 'number',
  nos: 'number',
  num: 'number',
  of: '',
  op: 'opening',
  opg: 'opening',
  opn: 'opening',
  os: 'outstanding',
  outst: 'outstanding',
  ph: 'phone',
  pcs: 'pairs',
  pr: 'price',
  prs: 'pairs',
  prc: 'price',
  prod: 'product',
  pur: 'purchase',
  purc: 'purchase',
  purch: 'purchase',
  qnty: 'quantity',
  qty: 'quantity',
  rs: '',
  rt: 'rate',
  rupees: '',
  stk: 'stock',
  sup: 'supplier',
  supp: 'supplier',
  sz: 'size',
  tel: 'phone',
  telephone: 'phone',
  ws: 'wholesale',
  नं: 'number',
  न: 'number',
  नंबर: 'number',
  नम्बर: 'number',
  নং: 'number',
  নম্বর: 'number',
  எண்: 'number',
  നമ്പർ: 'number',
  നം: 'number',
  का: '',
  राशि: '',
  रुपये: '',
  টাকা: '',
  தொகை: '',
  തുക: '',
};

/** "Bal. Amt (Rs.)", "ClosingBal" and "Balance as on 31-3-26" each head a balance. */
function headingKey(text: string): string {
  const whole = plain(text.replace(/(?<=\p{Ll})(?=\p{Lu})/gu, ' '));
  const undated = whole
    .replace(/['’]s\b/g, '')
    .replace(/\b(as (on|at)|upto|up to|till|on)\b.*\d.*$/, '')
    .replace(/\bo\/s\b/, 'os')
    .replace(/\ba\/c\b/, 'account');
  const words = undated.split(/[^\p{L}\p{M}\p{N}]+/u).map((word) => SHORT_FORMS[word] ?? word);
  // What was left out is then all that it says.
  return words.join('') || (/\p{L}/u.test(whole) ? 'amount' : '');
}

const ARTICLE_HEADINGS: Headings = {
  articleNo:
    'article, article number, article code, style, style number, style code, design, design number, model, model number, item code, item number, product code, code, sku, आर्टिकल, मॉडल, मॉडल नंबर, डिजाइन, डिजाइन नंबर, আর্টিকেল, মডেল, মডেল নং, ডিজাইন, ஆர்ட்டிகிள், ஆர்டிகிள், மாடல், மாடல் எண், டிசைன், ആർട്ടിക്കിൾ, മോഡൽ, മോഡൽ നമ്പർ, ഡിസൈൻ',
  name: 'naam, article name, item, item name, product, product name, description, item description, particulars, माल, सामान, आइटम, আইটেম, পণ্য, பொருள், ഇനം',
  brand: 'brand name, company, company name, make, कंपनी, কোম্পানি, கம்பெனி, കമ്പനി',
  category: 'group, group name, item group, product type, category name',
  colour: 'shade, कलर, কালার, রঙ, கலர், കളർ',
  colours: 'shades',
  size: 'uk size, size uk, size number, साईज, அளவு, അളവ്',
  sizes: 'size range, size run',
  barcode: 'ean, upc, barcode number',
  mrp: 'price, sale price, selling price, sale rate, selling rate, s rate, s price, retail price, retail rate, mrp rate, एमआरपी, कीमत, दाम, मूल्य, এমআরপি, দাম, মূল্য, எம்ஆர்பி, விலை, എംആർപി, വില',
  wsp: 'wholesale price, wholesale rate',
  cost: 'cost price, cost rate, landing cost, purchase price, purchase rate, purchase cost, p rate, p price, खरीद, खरीद भाव, खरीद रेट, ক্রয়মূল্য, কেনা, வாங்கிய விலை, கொள்முதல் விலை',
  hsn: 'hsn code, hsn sac, hsn number',
  gender: 'section',
  season: 'collection',
  rack: 'rack number, shelf',
  qty: 'quantity, pairs, stock, stock quantity, opening, opening stock, opening quantity, opening stock quantity, closing, closing stock, closing quantity, closing pairs, closing balance, balance, balance quantity, balance stock, balance pairs, current stock, stock in hand, total quantity, total pairs, total stock, जोड़ी, जोड़े, मात्रा, स्टॉक, জোড়া, পরিমাণ, সংখ্যা, স্টক, ஜோடி, எண்ணிக்கை, ஸ்டாக், இருப்பு, ജോഡി, എണ്ണം, സ്റ്റോക്ക്',
};

const PLACE_HEADINGS: Headings = {
  address: 'address 1',
  city: 'town, place, village, area, city name, गांव, गाँव, जगह, গ্রাম, এলাকা',
  state: 'state name, state code',
  gstin: 'gst, gst number, gstin uin, gstin number',
};
const PARTY_NAME =
  'naam, m/s, party, party name, name of party, firm, firm name, name of firm, company, company name, ledger, ledger name, account, account name, particulars, पार्टी, पार्टी का नाम, পার্টি, পার্টির নাম, பார்ட்டி, പാർട്ടി';
const PHONE_HEADINGS =
  'mobile number, mobile 1, mobile number 1, phone, phone 1, phone number, contact, contact number, whatsapp, whatsapp number, फोन, फोन नंबर, मोबाइल नंबर, ফোন, ফোন নং, মোবাইল নং, கைபேசி, கைபேசி எண், தொலைபேசி, தொலைபேசி எண், மொபைல் எண், ഫോൺ, ഫോൺ നമ്പർ, മൊബൈൽ നമ്പർ';
const ACCOUNT_HEADINGS: Headings = {
  balance:
    'balance, opening, opening balance, closing, closing balance, current balance, new balance, net balance, total balance, amount, total',
  asOnDate: 'as on, date, balance date',
  notes: 'note, remark, remarks',
};

/** What is still to be paid, whoever owes it. */
const DUES =
  'due, dues, balance due, baki, baaki, bakaya, बाकी, बकाया, outstanding, outstanding balance, pending, pending balance, total due, total dues, net due, total outstanding, total baki, বাকি, বকেয়া, பாக்கி, நிலுவை, நிலுவைத், ബാക്കി, കുടിശ്ശിക';
const DEBIT = `${SIDES.dr}, debit balance, opening balance debit, opening debit, closing debit, debit closing, closing balance debit`;
const CREDIT = `${SIDES.cr}, credit balance, opening balance credit, opening credit, closing credit, credit closing, closing balance credit`;

const HEADINGS: Record<ImportKindKey, Headings> = {
  articles: ARTICLE_HEADINGS,
  customers: {
    name: `customer, customer name, name of customer, ग्राहक, ग्राहक का नाम, কাস্টমার, গ্রাহক, গ্রাহকের নাম, ক্রেতা, ক্রেতার নাম, வாடிக்கையாளர், வாடிக்கையாளர் பெயர், കസ്റ്റമർ, കസ്റ്റമർ പേര്, ${PARTY_NAME}`,
    phone: PHONE_HEADINGS,
    altPhone: 'mobile 2, phone 2, mobile number 2, phone number 2, alternate mobile, alternate number',
    ...PLACE_HEADINGS,
    pan: 'pan number',
    kind: 'customer type',
    creditLimit: 'limit',
    creditDays: 'credit period',
    udhaar: `udhaar, udhar, udhari, उधार, கடன், കടം, total udhaar, receivable balance, ${DUES}, ${DEBIT}`,
    advance: `advance, advance balance, advance paid, advance received, payable balance, jama, जमा, एडवांस, জমা, অগ্রিম, முன்பணம், വരവ്, ${CREDIT}`,
    ...ACCOUNT_HEADINGS,
  },
  suppliers: {
    name: `supplier, supplier name, name of supplier, vendor, vendor name, सप्लायर, सप्लायर का नाम, সাপ্লায়ার, সাপ্লায়ারের নাম, சப்ளையர், சப்ளையர் பெயர், സപ്ലയർ, സപ്ലയർ പേര്, ${PARTY_NAME}`,
    phone: PHONE_HEADINGS,
    ...PLACE_HEADINGS,
    creditDays: 'credit period',
    payable: `total payable, net payable, you owe, payable balance, ${DUES}, ${CREDIT}`,
    advance: `advance, advance paid, receivable balance, ${DEBIT}`,
    ...ACCOUNT_HEADINGS,
  },
};

/** Reports go from the opening to the closing figure, so of several columns the last tells what holds now. */
const RUNNING_FIGURES: ReadonlySet<string> = new Set(['qty', 'balance', 'udhaar', 'payable', 'advance']);
export const isRunningFigure = (key: string) => RUNNING_FIGURES.has(key);

/**
 * The column proposed for a field, out of the fields that each column's heading names. One that is headed by the field's
 * own label comes first: "MRP" is the MRP, even behind a "Sale Price".
 */
export function proposedColumn(
  named: readonly (FieldKey | undefined)[],
  headings: readonly string[],
  key: FieldKey,
): number {
  if (isRunningFigure(key)) return named.lastIndexOf(key);
  const labels = ALL_TEXTS.map(({ imports }) => headingKey(imports.fields[key]));
  const own = named.findIndex((one, column) => one === key && labels.includes(headingKey(headings[column] ?? '')));
  return own < 0 ? named.indexOf(key) : own;
}

const keysOf = (headings: Headings) => Object.keys(headings).filter((key): key is FieldKey => key in headings);

export const fieldKeysOf = (kind: ImportKindKey): FieldKey[] => keysOf(HEADINGS[kind]);

export const isRequiredField = (key: string) => key === 'name' || key === 'mrp';

/** As in the article form, a cost is entered only by those who may see it. */
export function importFields(shop: ShopContext, kind: ImportKindKey): ImportField[] {
  return fieldKeysOf(kind)
    .filter((key) => key !== 'cost' || shop.special('seeCost'))
    .map((key) => ({ key, required: isRequiredField(key) }));
}

/** Remembers the headings that it has read, as a long report repeats them. */
export function headingReader(kind: ImportKindKey): (heading: string) => FieldKey | undefined {
  const read = wordReader(fieldKeysOf(kind), (texts) => texts.imports.fields, HEADINGS[kind], headingKey);
  const known = new Map<string, FieldKey | undefined>();
  return (heading) => {
    if (!known.has(heading)) known.set(heading, read(heading));
    return known.get(heading);
  };
}

/** Beside debits, credits are a side of the account. By themselves they are what customers bought on credit, and have to pay. */
const OWED_ALONE = ['credit', 'payable', 'topay'];
export const soldOnCredit = (named: readonly (FieldKey | undefined)[], headings: readonly string[]) =>
  named.includes('udhaar')
    ? named
    : named.map((key, column) =>
        key === 'advance' && OWED_ALONE.includes(headingKey(headings[column] ?? '')) ? 'udhaar' : key,
      );

const PER_SIZE = new Set(
  [...ALL_TEXTS.map(({ imports }) => imports.fields.qty), 'pairs per size', 'quantity per size'].map(headingKey),
);

/** Our own template asks for the pairs of each size. Any other column of pairs tells what there is of the article. */
export const countsEachSize = (heading: string) => PER_SIZE.has(headingKey(heading));
