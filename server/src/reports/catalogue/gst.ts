/*
 * Prepares a shop's GST figures: the outward register with its sections, HSN totals, credit notes,
 * document series, input tax, the 3B summary and turnover. The figures for the returns come mostly
 * from the gst modules and are only regrouped and laid out here. Turnover does more: it first
 * decides under which scheme the period is filed, then picks the papers and the tax rule to match.
 * Outward documents carry a sign, above zero for sales and below for returns, and the code relies
 * on it to keep the two apart.
 */
import { applyBp } from '@mirvo/domain/gst.ts';
import { totalGst } from '@mirvo/domain/taxRows.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { type DocumentTaxRow, gstr1, type HsnRow, type IssuedDocuments, issuedDocuments } from '#gst/gstr1.ts';
import { gstr3b } from '#gst/gstr3b.ts';
import { inwardDocuments } from '#gst/inward.ts';
import { addTax, type OutwardDocument, outwardDocuments, taxedDocuments, wasRegular } from '#gst/outward.ts';
import { gstProblems } from '#gst/problems.ts';
import { creditNotesOf, sumField } from '#sales/figures.ts';
import type { Report, ReportFamily, ReportRequest } from '../report.ts';
import { COST, grouped, linkTo, PRICE, table } from '../table.ts';

const TAXES = { taxable: 'money', igst: 'money', cgst: 'money', sgst: 'money' } as const;

/** What a trader under the composition scheme pays on turnover. */
const COMPOSITION_BP = 100;

/**
 * One layout serves invoices and credit notes; the second argument only decides which kind of
 * document the number links to.
 */
const documentTable = (rows: readonly DocumentTaxRow[], to: 'invoice' | 'creditNote') =>
  table(rows, {
    date: 'date',
    number: linkTo(to, 'id'),
    gstin: 'text',
    receiver: 'text',
    posName: 'text',
    value: PRICE,
    rateBp: 'bp',
    ...TAXES,
  });

const hsnTable = (rows: readonly HsnRow[]) =>
  table(rows, { hsn: 'text', supply: 'enum', uqc: 'text', rateBp: 'bp', qty: 'int', value: 'money', ...TAXES });

const seriesTable = (rows: readonly IssuedDocuments[]) =>
  table(rows, {
    nature: 'enum',
    series: 'text',
    fyCode: 'text',
    from: 'text',
    to: 'text',
    total: 'int',
    cancelled: 'int',
    net: 'int',
    missing: 'int',
  });

function gstRegister(shop: ShopContext, { period }: ReportRequest) {
  const { b2b, b2cl, b2cs, cdnr, cdnur, hsn, docs, check } = gstr1(shop, period);
  // Each slab takes on its document's sign, because once the slabs are regrouped by rate nothing
  // else tells a sale from a return.
  const slabs = taxedDocuments(shop, period).flatMap(({ slabs: own, sign }) => own.map((slab) => ({ ...slab, sign })));
  const rows = grouped(
    slabs,
    ({ rateBp }) => rateBp,
    (own, { rateBp }) => {
      const net = addTax(own);
      const taxableOf = (wanted: number) =>
        sumField(
          own.filter(({ sign }) => sign === wanted),
          'taxable',
        );
      return { rateBp, salesTaxable: taxableOf(1), returnsTaxable: taxableOf(-1), ...net, gst: totalGst(net) };
    },
  );
  return {
    ...table(
      rows.toSorted((a, b) => a.rateBp - b.rateBp),
      { rateBp: 'bp', salesTaxable: 'money', returnsTaxable: 'money', ...TAXES, gst: 'money' },
    ),
    sections: {
      b2b: documentTable(b2b, 'invoice'),
      b2cl: documentTable(b2cl, 'invoice'),
      b2cs: table(b2cs, { posName: 'text', supplyType: 'enum', rateBp: 'bp', ...TAXES }),
      cdnr: documentTable(cdnr, 'creditNote'),
      cdnur: documentTable(cdnur, 'creditNote'),
      hsn: hsnTable(hsn),
      docs: seriesTable(docs),
    },
    meta: { check },
  };
}

function hsnSummary(shop: ShopContext, { period }: ReportRequest) {
  const { hsn } = gstr1(shop, period);
  // The source rows are split by supply, so one code and rate can occur for both B2B and B2C. Here
  // they merge into one row, with the unit taken from the first, while the sections below keep
  // them apart.
  const both = grouped(
    hsn,
    (row) => `${row.hsn} ${row.rateBp}`,
    (own, first) => ({ ...first, ...addTax(own), qty: sumField(own, 'qty'), value: sumField(own, 'value') }),
  );
  return {
    ...table(both, { hsn: 'text', uqc: 'text', rateBp: 'bp', qty: 'int', value: 'money', ...TAXES }),
    sections: {
      b2b: hsnTable(hsn.filter(({ supply }) => supply === 'B2B')),
      b2c: hsnTable(hsn.filter(({ supply }) => supply === 'B2C')),
    },
  };
}

function inputTaxRegister(shop: ShopContext, { period }: ReportRequest) {
  const { itc, itcBlocked } = gstr3b(shop, period);
  // Papers without GST are dropped. The test is for non-zero, not for above zero, so a negative
  // amount stays in the register.
  const rows = inwardDocuments(shop, period)
    .map((paper) => ({ ...paper, ...addTax([paper]) }))
    .filter((row) => totalGst(row) !== 0);
  return {
    ...table(rows, {
      date: 'date',
      docType: 'enum',
      number: linkTo('purchase', 'purchaseId'),
      supplierName: linkTo('supplier', 'supplierId'),
      gstin: 'text',
      billNo: 'text',
      taxable: COST,
      igst: COST,
      cgst: COST,
      sgst: COST,
      eligible: 'bool',
    }),
    meta: { itc, blocked: itcBlocked },
  };
}

function summary3b(shop: ShopContext, { period }: ReportRequest) {
  const { outward, interStateUnregistered, itc, payable } = gstr3b(shop, period);
  // Defaults for fields that a section may lack. They must be spread before the section's own
  // figures, or they would overwrite them. There is no default for igst, so each source has to
  // bring its own, or the gst sum becomes NaN.
  const blank = { label: '', taxable: null, cgst: 0, sgst: 0 };
  const rows = [
    { ...blank, section: 'OUTWARD', ...outward },
    ...interStateUnregistered.map((place) => ({
      ...blank,
      section: 'INTER_STATE_B2C',
      label: place.posName,
      ...place,
    })),
    { ...blank, section: 'ITC', ...itc },
    { ...blank, section: 'PAYABLE', ...payable },
  ].map((row) => ({ ...row, gst: row.igst + row.cgst + row.sgst }));
  return {
    ...table(rows, { section: 'enum', label: 'text', ...TAXES, gst: 'money' }, false),
    meta: { itc, payable, problems: gstProblems(shop, period).length },
  };
}

/**
 * A taxed document counts as regular whatever mode it carries. An untaxed one uses its own mode,
 * and the shop's present setting fills in only where the document has none.
 */
const schemeOf = (shop: ShopContext, { taxed, gstMode = shop.settings.gstMode }: OutwardDocument) =>
  taxed ? 'REGULAR' : gstMode;

/** The months before a shop changed its scheme are filed as they were billed. */
function filingOf(shop: ShopContext, { period }: ReportRequest, papers: readonly OutwardDocument[]) {
  const today = shop.settings.gstMode;
  // Only sales decide the scheme. A return made in this period may belong to a sale under an
  // earlier scheme and would give a false sign of it.
  const schemes = new Set(papers.filter(({ sign }) => sign > 0).map((bill) => schemeOf(shop, bill)));
  // Composition bills alone mean no returns, even if the shop was regular at some time in the
  // period. When regular bills stand beside them, both filings apply.
  const hasReturns = wasRegular(shop, period) && (!schemes.has('COMPOSITION') || schemes.has('REGULAR'));
  // Composition goes first because turnover then owes tax at a flat rate; hasReturns still tells
  // that regular returns are due for the rest.
  if (schemes.has('COMPOSITION')) return { gstMode: 'COMPOSITION', hasReturns };
  // This holds only for a period that has ended. One that still includes today falls through to
  // the shop's present setting.
  if (hasReturns && period.to < shop.today) return { gstMode: 'REGULAR', hasReturns };
  // Without this, a shop that is under composition now would be shown composition tax on months
  // when it billed as unregistered.
  const wasUnregistered = today === 'COMPOSITION' && schemes.has('UNREGISTERED');
  return { gstMode: wasUnregistered ? 'UNREGISTERED' : today, hasReturns };
}

function turnover(shop: ShopContext, request: ReportRequest) {
  const papers = outwardDocuments(shop, request.period);
  const filing = filingOf(shop, request, papers);
  const isComposition = filing.gstMode === 'COMPOSITION';
  // What was sold under another scheme is in the returns, or owes no tax at all.
  const counted = isComposition ? papers.filter((paper) => schemeOf(shop, paper) === 'COMPOSITION') : papers;
  // With a total of 1230, no rounding and GST of 180, the turnover is 1050, even if the slabs hold
  // only 1000 and the other 50 is freight. It is spread after the slab sums so that it replaces
  // their taxable figure.
  const taxes = counted.map((paper) => {
    const tax = addTax(paper.slabs);
    // No slab holds untaxed freight, which is turnover all the same.
    const taxable = paper.total - paper.roundOff - totalGst(tax);
    return { ...paper, ...tax, taxable, month: paper.date.slice(0, 7) };
  });
  // Months are keyed by the first seven characters of the date, the year and month. Under
  // composition the tax is worked out on each month's net turnover, so 50000 gives 500 at 100
  // basis points, and tax on the papers themselves is not used.
  const rows = grouped(
    taxes,
    ({ month }) => month,
    (own, { month }) => {
      const [bills, notes] = [own.filter(({ sign }) => sign > 0), own.filter(({ sign }) => sign < 0)];
      const net = addTax(own);
      return {
        month,
        // A repair is turnover without a bill.
        bills: bills.filter(({ invoiceId }) => invoiceId).length,
        value: sumField(bills, 'taxable'),
        retValue: sumField(notes, 'taxable'),
        netValue: net.taxable,
        gst: isComposition ? applyBp(net.taxable, COMPOSITION_BP) : totalGst(net),
      };
    },
  );
  return {
    ...table(rows, { month: 'text', bills: 'int', value: 'money', retValue: 'money', netValue: 'money', gst: 'money' }),
    meta: filing,
  };
}

/**
 * These entries leave out filters and applies, which the family below adds to each one alike.
 */
const RETURNS: readonly Report[] = [
  { code: 'gst-register', run: gstRegister },
  { code: 'gst-hsn', run: hsnSummary },
  {
    code: 'gst-credit-notes',
    run: (shop, { period }) =>
      table(
        creditNotesOf(shop, period).map((note) => ({ ...note, gstin: note.customer?.gstin })),
        {
          date: 'date',
          number: linkTo('creditNote', 'id'),
          invoiceNo: linkTo('invoice', 'invoiceId'),
          invoiceDate: 'date',
          customerName: 'text',
          gstin: 'text',
          pairs: 'int',
          ...TAXES,
          total: 'money',
        },
      ),
  },
  { code: 'gst-documents', run: (shop, { period }) => seriesTable(issuedDocuments(shop, period)) },
  { code: 'gst-itc', right: 'seeCost', run: inputTaxRegister },
  { code: 'gst-3b', run: summary3b },
];

export const GST_REPORTS: ReportFamily = {
  group: 'GST',
  right: 'seeTotals',
  reports: [
    ...RETURNS.map((report): Report => ({
      ...report,
      filters: ['from'],
      // Without a period, wasRegular asks about the shop's past in general, so a shop that has
      // left the regular scheme can still open its old returns. Turnover carries no such
      // condition.
      applies: (shop) => shop.settings.gstMode === 'COMPOSITION' || wasRegular(shop),
    })),
    { code: 'gst-turnover', filters: ['from'], run: turnover },
  ],
};
