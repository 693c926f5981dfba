/*
 * Builds the GSTR-1 return of a period from a shop's taxed bills and credit notes. gstr1 reads the
 * documents once and puts each in one section by its sign, GSTIN and size. The same documents give
 * the HSN table, and check is ok when table and sections add up to the same tax. issuedDocuments
 * works apart from this, straight from the records, to count cancelled and missing numbers.
 * gstr1Summary then cuts the full return down to its tax amounts and counts.
 */
import type { Gstr1Summary, IssuedNumbers, TaxRow } from '@mirvo/domain/api/gst.ts';
import { financialYearOf, type DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import { totalGst } from '@mirvo/domain/taxRows.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNotes } from '#exchange/records.ts';
import { grouped } from '#reports/table.ts';
import { invoices, voidedNumbers } from '#sales/records.ts';
import { addTax, taxedDocuments, type OutwardDocument } from './outward.ts';

/** What was sold to one place at one rate. */
interface SupplyRow extends TaxRow {
  /**
   * State code, or an empty string where the document names no place of supply.
   */
  pos: string;
  posName: string;
  supplyType: 'INTRA' | 'INTER';
  rateBp: number;
}

/** One rate of one bill or credit note. */
export interface DocumentTaxRow extends SupplyRow {
  id: string;
  number: string;
  date: string;
  gstin: string | null;
  receiver: string | null;
  /** Of the whole document. */
  value: number;
}

export interface HsnRow extends TaxRow {
  supply: 'B2B' | 'B2C';
  hsn: string;
  uqc: 'PRS' | 'NOS';
  rateBp: number;
  qty: number;
  value: number;
}

export interface IssuedDocuments extends IssuedNumbers {
  series: string;
  fyCode: string;
  /**
   * The lowest and highest document numbers of the group, not dates.
   */
  from: string;
  to: string;
}

/** The return in full, as its files and reports hold it. */
export interface Gstr1 extends Gstr1Summary {
  b2b: DocumentTaxRow[];
  b2cl: DocumentTaxRow[];
  b2cs: SupplyRow[];
  cdnr: DocumentTaxRow[];
  cdnur: DocumentTaxRow[];
  hsn: HsnRow[];
  docs: IssuedDocuments[];
  check: { ok: boolean };
}

export const stateName = (code: string) => INDIAN_STATES.find((state) => state.code === code)?.label ?? code;

function placeOf({ placeOfSupply, interState }: OutwardDocument) {
  const pos = placeOfSupply ?? '';
  return { pos, posName: stateName(pos), supplyType: interState ? 'INTER' : 'INTRA' } as const;
}

/**
 * A bill with two rates gives two rows, both with the value of the whole bill, so value must not
 * be added up over rows. Credit notes come out positive here, as no sign is passed on.
 */
function documentRows(papers: readonly OutwardDocument[]): DocumentTaxRow[] {
  return papers.flatMap((paper) => {
    const { id, number, date, gstin, receiver, total } = paper;
    return paper.slabs.map((slab) => ({
      id,
      number,
      date,
      gstin,
      receiver,
      value: total,
      ...placeOf(paper),
      rateBp: slab.rateBp,
      ...addTax([slab]),
    }));
  });
}

/** Bills less credit notes, by place and rate. */
export function supplyRows(papers: readonly OutwardDocument[]): SupplyRow[] {
  // The sign travels with each slab, so a place where more came back than was sold gets a negative
  // row.
  const slabs = papers.flatMap((paper) =>
    paper.slabs.map((slab) => ({ ...slab, sign: paper.sign, place: placeOf(paper) })),
  );
  return grouped(
    slabs,
    ({ place, rateBp }) => `${place.pos} ${place.supplyType} ${rateBp}`,
    (own, { place, rateBp }) => ({ ...place, rateBp, ...addTax(own) }),
  ).toSorted((a, b) => a.pos.localeCompare(b.pos) || a.rateBp - b.rateBp);
}

function hsnRows({ settings }: ShopContext, papers: readonly OutwardDocument[]): HsnRow[] {
  // Codes are shortened before they are grouped, so articles whose codes differ only in the digits
  // cut off share a row.
  const items = papers.flatMap(({ items: own, sign, gstin }) => {
    const supply = gstin ? ('B2B' as const) : ('B2C' as const);
    return own.map((item) => ({ ...item, hsn: (item.hsn ?? '').slice(0, settings.hsnDigits), sign, supply }));
  });
  return grouped(
    items,
    ({ supply, hsn, rateBp }) => `${supply} ${hsn} ${rateBp}`,
    (own, { supply, hsn, rateBp }): HsnRow => {
      const tax = addTax(own);
      // Headings 6401 to 6405 are counted in pairs, and the rest, an empty code included, in
      // numbers.
      const uqc = /^640[1-5]/.test(hsn) ? 'PRS' : 'NOS';
      return {
        supply,
        hsn,
        uqc,
        rateBp,
        qty: sumOf(own, ({ qty, sign }) => qty * sign),
        value: tax.taxable + totalGst(tax),
        ...tax,
      };
    },
  ).toSorted((a, b) => a.hsn.localeCompare(b.hsn) || a.rateBp - b.rateBp);
}

/** MF/C1/26-27/0001 is the first of C1. */
function placeInSeries(number: string): { series: string; serial: number } {
  // Read from the end, where the places are fixed: 0001 is the serial, 26-27 is skipped and C1 is
  // the series. Number drops the leading zeros.
  const [serial, , series = ''] = number.split('/').toReversed();
  return { series, serial: Number(serial) };
}

/** The last serial of each series before the period, in the financial year that this begins in. */
function lastSerialsBefore(shop: ShopContext, { from }: DateRange): Map<string, number> {
  const where = { date: { from: financialYearOf(from).start, below: from } };
  // Voided numbers and credit notes are read too, or a serial last used by one of them would look
  // missing in the next period.
  const numbers = [invoices, voidedNumbers, creditNotes].flatMap((papers) =>
    papers.distinct(shop, 'number', { where }),
  );
  const last = new Map<string, number>();
  for (const { series, serial } of numbers.map(placeInSeries))
    last.set(series, Math.max(serial, last.get(series) ?? 0));
  return last;
}

export function issuedDocuments(shop: ShopContext, period: DateRange): IssuedDocuments[] {
  const where = { date: period };
  const before = lastSerialsBefore(shop, period);
  // Voided numbers are listed as invoices with a status of their own, so they count in total and
  // cancelled instead of in missing.
  const used = [
    ...invoices
      .list(shop, { where })
      .map(({ number, date, status }) => ({ nature: 'INVOICE', number, date, status }) as const),
    ...voidedNumbers
      .list(shop, { where })
      .map(({ number, date }) => ({ nature: 'INVOICE', number, date, status: 'VOID' }) as const),
    ...creditNotes
      .list(shop, { where })
      .map(({ number, date, status }) => ({ nature: 'CREDIT_NOTE', number, date, status }) as const),
  ]
    .map((paper) => ({ ...paper, ...placeInSeries(paper.number), fyCode: financialYearOf(paper.date).code }))
    .toSorted((a, b) => a.serial - b.serial);
  return grouped(
    used,
    ({ nature, series, fyCode }) => `${nature} ${series} ${fyCode}`,
    (own, first) => {
      const { nature, series, fyCode } = first;
      const last = own.at(-1) ?? first;
      const net = own.filter(({ status }) => status === 'ACTIVE').length;
      const total = own.length;
      // Serials start again with the financial year. A period that runs past 31 March has a group
      // for each year, and the later one counts from 0.
      const earlier = fyCode === financialYearOf(period.from).code ? (before.get(series) ?? 0) : 0;
      // A serial at or below the earlier one fills no gap after it and is not counted. With 3
      // reached before the period and 5 alone found in it, missing is 5 - 3 - 1 = 1.
      const later = own.filter(({ serial }) => serial > earlier).length;
      return {
        nature,
        series,
        fyCode,
        from: first.number,
        to: last.number,
        total,
        cancelled: total - net,
        net,
        missing: Math.max(0, last.serial - earlier - later),
      };
    },
  ).toSorted((a, b) => b.nature.localeCompare(a.nature) || a.series.localeCompare(b.series));
}

export function gstr1(shop: ShopContext, period: DateRange): Gstr1 {
  const papers = taxedDocuments(shop, period);
  const registered = (sign: number) => documentRows(papers.filter((paper) => paper.sign === sign && paper.gstin));
  const large = (sign: number) =>
    documentRows(papers.filter((paper) => paper.sign === sign && !paper.gstin && paper.large));
  const [b2b, b2cl, cdnr, cdnur] = [registered(1), large(1), registered(-1), large(-1)];
  // Small bills and credit notes to buyers without a GSTIN are netted against each other here, so
  // they have no section for notes.
  const b2cs = supplyRows(papers.filter((paper) => !paper.gstin && !paper.large));
  const hsn = hsnRows(shop, papers);

  // b2cs has its credit notes taken off already, while cdnr and cdnur are positive and must be
  // subtracted.
  const byParts = addTax([...b2b, ...b2cl, ...b2cs, { ...addTax([...cdnr, ...cdnur]), sign: -1 }]);
  // The sections come from the slabs of the documents and the HSN table from their items, so a
  // single paisa left over shows that the two disagree.
  const gap = addTax([byParts, { ...addTax(hsn), sign: -1 }]);
  return {
    b2b,
    b2cl,
    b2cs,
    cdnr,
    cdnur,
    hsn,
    docs: issuedDocuments(shop, period),
    check: { ok: Object.values(gap).every((paise) => paise === 0) },
  };
}

const taxOf = ({ taxable, igst, cgst, sgst }: TaxRow) => ({ taxable, igst, cgst, sgst });
const documentTaxes = (rows: readonly DocumentTaxRow[]) => rows.map((row) => ({ number: row.number, ...taxOf(row) }));

export const gstr1Summary = ({ b2b, b2cl, b2cs, cdnr, cdnur, hsn, docs, check }: Gstr1): Gstr1Summary => ({
  b2b: documentTaxes(b2b),
  b2cl: documentTaxes(b2cl),
  b2cs: b2cs.map(taxOf),
  cdnr: documentTaxes(cdnr),
  cdnur: documentTaxes(cdnur),
  hsn: hsn.map((row) => ({ supply: row.supply, ...taxOf(row) })),
  docs: docs.map(({ fyCode, from, to, ...numbers }) => numbers),
  check,
});
