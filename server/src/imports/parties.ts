/*
 * Turns the rows of a customer list or a supplier list into a plan holding a preview, totals and
 * the `save` that writes them. Each row yields its party's details and one signed balance, is
 * matched with a party that the shop has, and collects its problems; rows without any are kept.
 * The lookups are built once from the shop's records, and some also remember the rows they have
 * met, so rows must be read once each and in file order. `save` stores new parties and sets their
 * opening balance; a party that the shop has gets a corrected opening balance only.
 */
import type { LedgerEntry } from '@mirvo/domain/api/journals.ts';
import { saveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import { CUSTOMER_KINDS } from '@mirvo/domain/customers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import { standing } from '#core/journal.ts';
import { customerLedger, supplierLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { storeNewCustomer } from '#customers/saveCustomer.ts';
import { suppliers } from '#suppliers/records.ts';
import { partyTerms } from '#wholesale/records.ts';
import type { FieldKey } from './fields.ts';
import { PREVIEW_ROWS, repeatFinder, savingRow, type Planner } from './plan.ts';
import { importAdditions } from './records.ts';
import { readBookDate, type SheetRow } from './sheetRow.ts';
import { readSidedAmount } from './sides.ts';
import { bare, wordReader } from './words.ts';

const OPENING_NOTE = { noteCode: 'IMPORT_OPENING_BALANCE' } as const;

const readCustomerKind = wordReader(CUSTOMER_KINDS, (texts) => texts.imports.custKind);

/**
 * A plus sign stays, because the patterns below look for it.
 */
const withoutSpacing = (number: string) => number.replace(/[\s().-]/g, '');
/**
 * Prefixes are dropped so that numbers compare alike: "+91 98470-00001" and "09847000001" both
 * give "9847000001".
 */
const readMobile = (text: string) => /^(?:\+?91|0)?([6-9]\d{9})$/.exec(withoutSpacing(text))?.[1];
/** A supplier's number may be a landline. */
const readPhone = (text: string) => readMobile(text) ?? /^\+?\d{6,14}$/.exec(withoutSpacing(text))?.[0];

/** Two numbers often share a cell: "9847000001/9847000002". */
function readNumbers(text: string, readOne = readMobile): string[] | undefined {
  const parts = text.split(/[/,;]/);
  const numbers = parts.flatMap((part) => readOne(part) ?? []);
  // One unreadable part refuses the whole cell, so that no number is lost unnoticed:
  // "9847000001/123" gives nothing.
  return numbers.length === parts.length ? numbers : undefined;
}

/**
 * Takes a code or a name. A code that lost its leading zero in a spreadsheet still fits, "7" as
 * "07", and "&" equals "and".
 */
function readStateCode(text: string): string | undefined {
  const spelt = (name: string) => bare(name.replaceAll('&', 'and'));
  return INDIAN_STATES.find(({ code, label }) => code === text.padStart(2, '0') || spelt(label) === spelt(text))?.code;
}

/** Above 0 when it is on the party's `usual` side, as a plain amount is. */
function readBalance(row: SheetRow, usual: 'dr' | 'cr', field: FieldKey): number {
  // A side given with the amount decides the sign, whatever sign the figure has: 500 on the cr
  // side is -500 for a customer (usual dr) and 500 for a supplier (usual cr). Without a side the
  // figure's own sign stands.
  const signed = row.read(field, 'AMOUNT_INVALID', (text) => {
    const { amount = NaN, side } = readSidedAmount(text) ?? {};
    if (Number.isNaN(amount)) return undefined;
    return side ? Math.abs(amount) * (side === usual ? 1 : -1) : amount;
  });
  return signed ?? 0;
}

/** What customers and suppliers have in common. */
function readParty(shop: ShopContext, row: SheetRow) {
  row.require('name');
  const gstin = row.read('gstin', 'GSTIN_INVALID', (text) => (isValidGstin(text) ? text.toUpperCase() : undefined));
  const state = row.read('state', 'STATE_UNKNOWN', readStateCode);
  // A GSTIN begins with the code of its state, so state 32 beside a GSTIN that starts with 29 is a
  // contradiction. With only one of the two there is nothing to compare.
  if (state && gstin && !gstin.startsWith(state)) row.fail('state', 'STATE_GSTIN_MISMATCH');
  const date = row.read('asOnDate', 'DATE_INVALID', readBookDate) ?? shop.today;
  if (date > shop.today) row.fail('asOnDate', 'DATE_INVALID');
  // Without a state column, the state comes from the first two digits of the GSTIN.
  const party = {
    name: row.text('name', 120) ?? '',
    address: row.text('address', 300),
    city: row.text('city', 80),
    gstin,
    stateCode: state ?? gstin?.slice(0, 2) ?? null,
    creditDays: row.count('creditDays', 'NUMBER_INVALID', 365),
    notes: row.text('notes', 300),
  };
  // With 30 days of credit the balance falls due 30 days after its date; without any, on the date
  // itself.
  return { party, date, dueDate: addDays(date, party.creditDays ?? 0) };
}

/** The old balances that the shop has already, by party. */
const openingsByParty = (lines: readonly LedgerEntry[]) => Map.groupBy(standing(lines), (entry) => entry.partyId);

/**
 * A party that the shop has takes its old balance from the list, and a later list corrects that. Corrected alone, it is as
 * old as it was. Nothing, if the list says nothing new: some shops keep their old books on, and list what is owed `now`.
 */
function newOpening(
  row: SheetRow,
  balance: number,
  now: number,
  dates: Pick<LedgerEntry, 'date' | 'dueDate'>,
  before: readonly LedgerEntry[] = [],
) {
  // Signed like `balance`: an old advance of 200 counts as -200.
  const known = sumOf(before, ({ account, amount }) => (account === 'ADVANCE' ? -amount : amount));
  // A blank balance is read as 0, so the raw cells are asked. Otherwise a list without balances
  // would correct every old balance to 0.
  const isTold = (['balance', 'udhaar', 'payable', 'advance'] as const).some((field) => row.raw(field));
  // Say the old balance was 500 and later sales made it 800. A list with 500 repeats the opening,
  // and one with 800 shows today's standing; taking 800 as the opening would count those sales
  // twice. A list with 600 corrects the opening.
  if (!isTold || balance === known || balance === now) return undefined;
  const { date, dueDate } = (!row.raw('asOnDate') && before.at(-1)) || dates;
  // Just the two dates, since the caller spreads this over its row and an entry's other fields
  // would come along.
  return { date, dueDate };
}

/** Finds whom `customerByPhone` does, without a search of all customers for each row. */
function phoneFinder(shop: ShopContext) {
  // A Map keeps the last value set for a key. Reversed, the first customer in the list wins where
  // two share a number.
  const known = customers.list(shop).toReversed();
  const byMobile = new Map(known.map((customer) => [customer.mobile, customer]));
  const bySecond = new Map(known.map((customer) => [customer.altPhone, customer]));
  return (phone: string | null) => (phone ? (byMobile.get(phone) ?? bySecond.get(phone)) : undefined);
}

/**
 * Customers are told apart by their mobiles, or by name where one of the two has none. A list of open bills names its
 * customers again and again.
 */
function nameFinder(shop: ShopContext): (name: string, phone: string | null) => boolean {
  const known = customers.list(shop).map(({ name, mobile }) => ({ name: bare(name), mobile }));
  const all = new Set(known.map(({ name }) => name));
  const withoutMobile = new Set(known.flatMap(({ name, mobile }) => (mobile ? [] : name)));
  // A name with a phone clashes only with namesakes without a mobile; a name without a phone
  // clashes with any. Two Ravis with different mobiles both pass, but a third without a number is
  // refused. Each call also records the name, so asking twice about one row would make it clash
  // with itself.
  return (typed, phone) => {
    const name = bare(typed);
    const isKnown = (phone ? withoutMobile : all).has(name);
    all.add(name);
    if (!phone) withoutMobile.add(name);
    return isKnown;
  };
}

/**
 * Lists of single bills name a party again and again. What it owes must not come in by part, so a problem with a later
 * amount holds back the first line too.
 */
function holdTogether() {
  const first = new Map<string, SheetRow>();
  return (key: string, row: SheetRow, balance: number, ...problem: Parameters<SheetRow['fail']>): void => {
    // The later line is failed as a repeat by the caller; this fails the first. With lines of 500
    // and 300, the party would otherwise come in owing 500. A later line of 0 changes nothing, so
    // the first may stay.
    const earlier = first.get(key);
    if (!earlier) first.set(key, row);
    else if (balance !== 0 && earlier.isSound) earlier.fail(...problem);
  };
}

/** Whom an earlier list brought without a mobile, or who has an old balance. Anybody else of that name is another person. */
function listedNameFinder(shop: ShopContext, openings: ReadonlyMap<string, unknown>) {
  const listed = new Set([...openings.keys(), ...importAdditions.list(shop).flatMap(({ ids }) => ids)]);
  const nameless = customers.list(shop, { where: { mobile: null } });
  const byName = Map.groupBy(nameless, ({ name }) => bare(name));
  return (name: string) => {
    // With two namesakes there is no telling whose balance it is, so neither is taken.
    const [customer, another] = byName.get(bare(name)) ?? [];
    return customer && !another && listed.has(customer.id) ? customer : undefined;
  };
}

export const planCustomers: Planner = (shop, rows) => {
  const openings = openingsByParty(customerLedger.entries.list(shop, { where: { type: 'OPENING' } }));
  const balances = customerLedger.balancesByParty(shop);
  const listedAs = listedNameFinder(shop, openings);
  const isRepeat = repeatFinder();
  const isKnownName = nameFinder(shop);
  const holderOf = phoneFinder(shop);
  const hold = holdTogether();
  const read = rows.map((row) => {
    const { party, ...dates } = readParty(shop, row);
    const [phone = null, second = null] = row.read('phone', 'PHONE_INVALID', (text) => readNumbers(text)) ?? [];
    const holder = holderOf(phone);
    // The lookup also finds second numbers, but only a customer's main mobile makes the row that
    // customer.
    const sameMobile = holder?.mobile === phone ? holder : undefined;
    const existing = phone ? sameMobile : listedAs(party.name);
    // The second number of somebody else may be this person's own.
    if (holder && !existing && bare(holder.name) === bare(party.name)) row.fail('phone', 'CUSTOMER_EXISTS');
    else if (!existing && isKnownName(party.name, phone)) row.fail('name', 'CUSTOMER_NAME_EXISTS');
    // Whoever has no mobile is known by name.
    const [key, field, known, repeated] = phone
      ? ([phone, 'phone', 'CUSTOMER_EXISTS', 'PHONE_DUPLICATE_IN_FILE'] as const)
      : ([bare(party.name), 'name', 'CUSTOMER_NAME_EXISTS', 'CUSTOMER_NAME_EXISTS'] as const);
    // New customers without a phone are left out here, as `isKnownName` has already caught their
    // repeats.
    if ((phone || existing) && isRepeat(key)) row.fail(field, repeated);
    const customer = {
      ...party,
      phone,
      altPhone: row.read('altPhone', 'PHONE_INVALID', readMobile) ?? second,
      kind: row.read('kind', 'KIND_INVALID', readCustomerKind) ?? 'RETAIL',
      // Other software writes 0 for "no limit".
      creditLimit: row.money('creditLimit') || null,
    };
    const pan = row.code('pan', 'PAN_INVALID', /^[A-Z]{5}\d{4}[A-Z]$/);
    // The other two columns may hold all that was ever billed and paid.
    const sides = readBalance(row, 'dr', 'udhaar') - readBalance(row, 'cr', 'advance');
    // A balance of 0 or none falls back on the other columns: 5000 udhaar less 3500 advance gives
    // 1500.
    const balance = readBalance(row, 'dr', 'balance') || sides;
    // At most one of the two is above 0: -200 becomes udhaar 0 and advance 200.
    const [udhaar, advance] = [Math.max(0, balance), Math.max(0, -balance)];
    // Somebody whom the shop has takes the balance, and nothing else.
    const { UDHAAR = 0, ADVANCE = 0 } = balances.get(existing?.id ?? '') ?? {};
    const opening = existing ? newOpening(row, balance, UDHAAR - ADVANCE, dates, openings.get(existing.id)) : dates;
    // Only a customer whom the shop has can lack an opening here: the list told nothing new about
    // them.
    if (!opening) row.fail(field, known);
    hold(key, row, balance, field, repeated);
    // `opening` is spread after `dates`, so that a date kept from the old balance wins over the
    // row's.
    return {
      source: row,
      row: row.number,
      existing,
      customer: existing ?? customer,
      pan,
      udhaar,
      advance,
      ...dates,
      ...opening,
    };
  });
  // Only after all rows are read, since a later row can still fail an earlier one.
  const sound = read.filter(({ source }) => source.isSound);

  return {
    layout: 'CUSTOMERS',
    firstRows: {
      kind: 'CUSTOMERS',
      preview: sound.slice(0, PREVIEW_ROWS).map(({ row, customer, udhaar, advance }) => {
        const { name, phone, city, kind, gstin } = customer;
        return { row, name, phone, city, kind, gstin, udhaar, advance };
      }),
    },
    totals: {
      customers: sound.length,
      wholesale: sound.filter(({ customer }) => customer.kind === 'WHOLESALE').length,
      udhaar: sumOf(sound, ({ udhaar }) => udhaar),
      advance: sumOf(sound, ({ advance }) => advance),
    },
    save(source) {
      const ids = sound.flatMap(({ row, existing, customer, pan, udhaar, advance, date, dueDate }) => {
        const { id } = existing ?? savingRow(row, () => storeNewCustomer(shop, customer));
        // This record has no agent and no rates, so it is written for new customers only.
        if (pan && !existing) partyTerms.put(shop, { id, pan, agentId: null, rates: [] });
        const line = { partyId: id, type: 'OPENING' } as const;
        // Both accounts are stated, even at 0: a correction from 500 udhaar to 200 advance has to
        // say that the udhaar is now 0.
        customerLedger.setOpening(
          shop,
          { ...source, ...OPENING_NOTE, date },
          { ...line, account: 'UDHAAR', amount: udhaar, dueDate },
          { ...line, account: 'ADVANCE', amount: advance },
        );
        // An undo removes the ids listed here, so customers that the shop had before must not be
        // among them.
        return existing ? [] : id;
      });
      return { ids, masterIds: [] };
    },
  };
};

/** A supplier is known by its name, and by its GSTIN. */
export const planSuppliers: Planner = (shop, rows) => {
  const stored = suppliers.list(shop, { where: { kind: 'SUPPLIER' } });
  // Names and GSTINs share one map, so each supplier can be found under either.
  const known = new Map(
    stored.flatMap((supplier) => [supplier.name, supplier.gstin ?? ''].map((text) => [bare(text), supplier])),
  );
  const openings = openingsByParty(supplierLedger.entries.list(shop, { where: { type: 'OPENING' } }));
  const balances = supplierLedger.balancesByParty(shop);
  known.delete('');
  const isRepeat = repeatFinder();
  const hold = holdTogether();
  const read = rows.map((row) => {
    const { party, ...dates } = readParty(shop, row);
    const supplier = {
      ...party,
      phone: row.read('phone', 'PHONE_INVALID', (text) => readNumbers(text, readPhone)?.[0]),
      creditDays: party.creditDays ?? 0,
    };
    // The sides are the reverse of a customer's: above 0 the shop owes the supplier, below 0 it
    // has paid in advance.
    const sides = readBalance(row, 'cr', 'payable') - readBalance(row, 'dr', 'advance');
    const payable = readBalance(row, 'cr', 'balance') || sides;
    const keys = { name: bare(party.name), gstin: bare(party.gstin ?? '') };
    const existing = known.get(keys.name) ?? known.get(keys.gstin);
    const now = balances.get(existing?.id ?? '')?.MONEY ?? 0;
    const opening = existing ? newOpening(row, payable, now, dates, openings.get(existing.id)) : dates;
    // GSTINs contradict each other only where both are known.
    const isSame = !party.gstin || !existing?.gstin || party.gstin === existing.gstin;
    for (const field of ['name', 'gstin'] as const) {
      const holder = known.get(keys[field]);
      // A match is allowed only if it is the supplier being corrected. A row with the name of one
      // supplier and the GSTIN of another fails on the GSTIN.
      if (holder && !(opening && isSame && holder === existing)) row.fail(field, 'SUPPLIER_EXISTS');
      if (keys[field] && isRepeat(keys[field])) row.fail(field, 'SUPPLIER_DUPLICATE_IN_FILE');
    }
    hold(bare(party.name), row, payable, 'name', 'SUPPLIER_DUPLICATE_IN_FILE');
    return { source: row, row: row.number, existing, supplier: existing ?? supplier, payable, ...dates, ...opening };
  });
  const sound = read.filter(({ source }) => source.isSound);

  // Totals keep the two directions apart: 2500 and -400 give 2500 payable and 400 advance paid,
  // not 2100. The preview shows the signed figure.
  return {
    layout: 'SUPPLIERS',
    firstRows: {
      kind: 'SUPPLIERS',
      preview: sound.slice(0, PREVIEW_ROWS).map(({ row, supplier, payable }) => {
        const { name, phone, city, gstin } = supplier;
        return { row, name, phone, city, gstin, payable };
      }),
    },
    totals: {
      suppliers: sound.length,
      payable: sumOf(sound, ({ payable }) => Math.max(0, payable)),
      advancePaid: sumOf(sound, ({ payable }) => Math.max(0, -payable)),
    },
    save(source) {
      const ids = sound.flatMap(({ existing, supplier, payable, date, dueDate }) => {
        // A function, so that nothing is added for a supplier that the shop has.
        const added = () => suppliers.add(shop, { ...saveSupplierRequest.parse(supplier), createdAt: shop.now });
        const { id } = existing ?? added();
        // One account holds both directions, so an advance paid is booked as a negative amount.
        const line = { partyId: id, type: 'OPENING', account: 'MONEY', amount: payable, dueDate } as const;
        supplierLedger.setOpening(shop, { ...source, ...OPENING_NOTE, date }, line);
        // As with customers, only new suppliers are listed for an undo.
        return existing ? [] : id;
      });
      return { ids, masterIds: [] };
    },
  };
};
