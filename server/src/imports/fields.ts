import type { ImportField } from '@mirvo/domain/api/imports.ts';
import type { ImportKindKey } from '@mirvo/domain/imports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { ALL_TEXTS, wordReader, type Texts } from './words.ts';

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
};

/** "Bal. Amt (Rs.)", "ClosingBal" and "Balance as on 31-3-26" each head a balance. */
function headingKey(text: string): string {
  const whole = text
    .normalize()
    .replace(/(?<=\p{Ll})(?=\p{Lu})/gu, ' ')
    .toLowerCase();
  const undated = whole
    .replace(/['’]s\b/g, '')
    .replace(/\b(as (on|at)|upto|up to|till|on)\b.*\d.*$/, '')
    .replace(/\bo\/s\b/, 'os');
  const words = undated.split(/[^\p{L}\p{M}\p{N}]+/u).map((word) => SHORT_FORMS[word] ?? word);
  // What was left out is then all that it says.
  return words.join('') || (/\p{L}/u.test(whole) ? 'amount' : '');
}

const ARTICLE_HEADINGS: Headings = {
  articleNo:
    'article, article number, article code, style, style number, style code, design, design number, model, model number, item code, item number, product code, code, sku',
  name: 'article name, item, item name, product, product name, description, item description, particulars',
  brand: 'brand name, company, company name, make',
  category: 'group, group name, item group, product type, category name',
  colour: 'shade',
  colours: 'shades',
  size: 'uk size, size uk, size number',
  sizes: 'size range, size run',
  barcode: 'ean, upc, barcode number',
  mrp: 'price, sale price, selling price, sale rate, selling rate, retail price, retail rate, mrp rate',
  wsp: 'wholesale price, wholesale rate',
  cost: 'cost price, cost rate, landing cost, purchase price, purchase rate, purchase cost',
  hsn: 'hsn code, hsn sac, hsn number',
  gender: 'section',
  season: 'collection',
  rack: 'rack number, shelf',
  qty: 'quantity, pairs, stock, stock quantity, opening, opening stock, opening quantity, closing, closing stock, closing quantity, closing pairs, closing balance, balance, balance quantity, balance stock, balance pairs, current stock, stock in hand, total quantity, total pairs, total stock',
};

const PLACE_HEADINGS: Headings = {
  address: 'address 1',
  city: 'town, place, village, city name',
  state: 'state name, state code',
  gstin: 'gst, gst number, gstin uin, gstin number',
};
const PARTY_NAME =
  'naam, m/s, party, party name, name of party, firm, firm name, name of firm, company, company name, ledger, ledger name, account, account name, particulars';
const PHONE_HEADINGS =
  'mobile number, mobile 1, mobile number 1, मोबाइल नं, phone, phone 1, phone number, contact, contact number, whatsapp, whatsapp number';
const ACCOUNT_HEADINGS: Headings = {
  balance:
    'balance, opening, opening balance, closing, closing balance, current balance, new balance, net balance, total balance, amount, total',
  asOnDate: 'as on, date, balance date',
  notes: 'note, remark, remarks',
};

/** The two sides of an account, as other software heads them. */
const DEBIT = 'debit, debit balance, closing debit, debit closing, closing balance debit';
const CREDIT = 'credit, credit balance, closing credit, credit closing, closing balance credit';

const HEADINGS: Record<ImportKindKey, Headings> = {
  articles: ARTICLE_HEADINGS,
  customers: {
    name: `customer, customer name, ग्राहक, ग्राहक का नाम, ${PARTY_NAME}`,
    phone: PHONE_HEADINGS,
    altPhone: 'mobile 2, phone 2, mobile number 2, phone number 2, alternate mobile, alternate number',
    ...PLACE_HEADINGS,
    pan: 'pan number',
    kind: 'customer type',
    creditLimit: 'limit',
    creditDays: 'credit period',
    udhaar: `udhaar, udhar, udhari, उधार, baki, बाकी, बकाया, due, dues, balance due, outstanding, outstanding balance, pending, pending balance, total due, total dues, net due, total outstanding, total udhaar, total baki, receivable, receivable balance, ${DEBIT}`,
    advance: `advance, advance balance, advance paid, advance received, payable balance, jama, जमा, ${CREDIT}`,
    ...ACCOUNT_HEADINGS,
  },
  suppliers: {
    name: `supplier, supplier name, vendor, vendor name, ${PARTY_NAME}`,
    phone: PHONE_HEADINGS,
    ...PLACE_HEADINGS,
    creditDays: 'credit period',
    payable: `payable, due, dues, balance due, baki, बाकी, बकाया, outstanding, outstanding balance, pending, pending balance, total due, total dues, net due, total outstanding, total baki, total payable, net payable, you owe, payable balance, ${CREDIT}`,
    advance: `advance, advance paid, receivable balance, ${DEBIT}`,
    ...ACCOUNT_HEADINGS,
  },
};

/** Reports go from the opening to the closing figure, so of several columns the last tells what holds now. */
const RUNNING_FIGURES: ReadonlySet<string> = new Set(['qty', 'balance', 'udhaar', 'payable', 'advance']);
export const isRunningFigure = (key: string) => RUNNING_FIGURES.has(key);

/** The column proposed for a field, out of the fields that each column's heading names. */
export const proposedColumn = (named: readonly (FieldKey | undefined)[], key: FieldKey): number =>
  isRunningFigure(key) ? named.lastIndexOf(key) : named.indexOf(key);

const keysOf = (headings: Headings) => Object.keys(headings).filter((key): key is FieldKey => key in headings);

export const fieldKeysOf = (kind: ImportKindKey): FieldKey[] => keysOf(HEADINGS[kind]);

export const isRequiredField = (key: string) => key === 'name' || key === 'mrp';

/** As in the article form, a cost is entered only by those who may see it. */
export function importFields(shop: ShopContext, kind: ImportKindKey): ImportField[] {
  return fieldKeysOf(kind)
    .filter((key) => key !== 'cost' || shop.special('seeCost'))
    .map((key) => ({ key, required: isRequiredField(key) }));
}

export const headingReader = (kind: ImportKindKey) =>
  wordReader(fieldKeysOf(kind), (texts) => texts.imports.fields, HEADINGS[kind], headingKey);

/** Beside debits, credits are a side of the account. By itself "Credit" is what customers have bought on credit. */
export const soldOnCredit = (named: readonly (FieldKey | undefined)[], headings: readonly string[]) =>
  named.includes('udhaar')
    ? named
    : named.map((key, column) =>
        key === 'advance' && headingKey(headings[column] ?? '') === 'credit' ? 'udhaar' : key,
      );

const PER_SIZE = new Set(
  [...ALL_TEXTS.map(({ imports }) => imports.fields.qty), 'pairs per size', 'quantity per size'].map(headingKey),
);

/** Our own template asks for the pairs of each size. Any other column of pairs tells what there is of the article. */
export const countsEachSize = (heading: string) => PER_SIZE.has(headingKey(heading));
