import type { ImportField } from '@mirvo/domain/api/imports.ts';
import type { ImportKindKey } from '@mirvo/domain/imports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { wordReader, type Texts } from './words.ts';

export type FieldKey = keyof Texts['imports']['fields'];

/** Each field with the headings that other software gives its column. The field's own label is known without them. */
type Headings = Partial<Record<FieldKey, string>>;

const ARTICLE_HEADINGS: Headings = {
  articleNo: 'article, art, art no, article number, article code, style, style no, style code, model, item code, code',
  name: 'article name, item, item name, product, product name, description, particulars',
  brand: 'brand name, company, make',
  category: 'group, item group, product type',
  colour: 'color, shade',
  colours: 'colors',
  size: 'uk size, size uk',
  sizes: 'size range, size run',
  barcode: 'ean, upc',
  mrp: 'mrp rs, price, sale price, selling price, sale rate, retail price',
  wsp: 'wholesale price, wholesale rate',
  cost: 'cost price, landing cost, purchase price, purchase rate',
  hsn: 'hsn code, hsn sac',
  gender: 'section',
  season: 'collection',
  rack: 'rack no, shelf',
  qty: 'quantity, pairs, stock, opening stock, opening qty, closing stock, closing qty',
};

const PLACE_HEADINGS: Headings = {
  address: 'addr, address 1',
  city: 'town, place',
  state: 'state name, state code',
  gstin: 'gst, gst no, gst number, gstin uin',
};
const PHONE_HEADINGS = 'mobile no, mobile number, mob, phone no, phone number, contact, contact no';
const ACCOUNT_HEADINGS: Headings = {
  balance: 'opening balance, closing balance',
  asOnDate: 'as on, date, balance date',
  notes: 'note, remark, remarks',
};

/** The two sides of an account, as other software heads them. */
const DEBIT = 'debit, debit balance, debit amount, closing debit, dr, dr balance, dr amount';
const CREDIT = 'credit, credit balance, credit amount, closing credit, cr, cr balance, cr amount';

const HEADINGS: Record<ImportKindKey, Headings> = {
  articles: ARTICLE_HEADINGS,
  customers: {
    name: 'customer, customer name, party, party name, ledger name, particulars',
    phone: PHONE_HEADINGS,
    altPhone: 'mobile 2, phone 2, alternate mobile',
    ...PLACE_HEADINGS,
    pan: 'pan no',
    kind: 'customer type',
    creditLimit: 'limit',
    creditDays: 'credit period',
    udhaar: `udhar, due, outstanding, receivable, receivable balance, ${DEBIT}`,
    advance: `advance amount, payable balance, ${CREDIT}`,
    ...ACCOUNT_HEADINGS,
  },
  suppliers: {
    name: 'supplier, supplier name, vendor, vendor name, party, party name, ledger name, particulars',
    phone: PHONE_HEADINGS,
    ...PLACE_HEADINGS,
    creditDays: 'credit period',
    payable: `due, outstanding, you owe, payable balance, ${CREDIT}`,
    advance: `advance paid, receivable balance, ${DEBIT}`,
    ...ACCOUNT_HEADINGS,
  },
};

/** Reports go from the opening to the closing figure, so of several columns the last tells what holds now. */
const RUNNING_FIGURES: ReadonlySet<FieldKey> = new Set(['qty', 'balance', 'udhaar', 'payable', 'advance']);

/** The column proposed for a field, out of the fields that each column's heading names. */
export const proposedColumn = (named: readonly (FieldKey | undefined)[], key: FieldKey): number =>
  RUNNING_FIGURES.has(key) ? named.lastIndexOf(key) : named.indexOf(key);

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
  wordReader(fieldKeysOf(kind), (texts) => texts.imports.fields, HEADINGS[kind]);
