/*
 * Reshapes a computed GSTR-1 into the nested object that the JSON download is made of. Rows are
 * gathered by GSTIN or place of supply, then by document, and each row of a document becomes one
 * of its rate entries. Paise turn into rupees on the way out, so what comes in must still be in
 * paise.
 */
import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import { grouped } from '#reports/table.ts';
import type { DocumentTaxRow, Gstr1, HsnRow } from './gstr1.ts';

// GSTR-1 as the GST portal takes it: rupees, percents, dd-mm-yyyy, and its own short names.

const DOCUMENT_KINDS = { INVOICE: 1, DEBIT_NOTE: 4, CREDIT_NOTE: 5 };

const portalDate = (date: string) => date.split('-').toReversed().join('-');

/**
 * Rates are in hundredths of a percent and tax is in paise, so both divide by 100: a rateBp of
 * 1800 becomes 18, and 250050 paise become 2500.5.
 */
function amounts({ rateBp, taxable, igst, cgst, sgst }: TaxRow & { rateBp: number }) {
  return { rt: rateBp / 100, txval: taxable / 100, iamt: igst / 100, camt: cgst / 100, samt: sgst / 100, csamt: 0 };
}

/** One entry for each document, holding its rates. */
function documents(rows: readonly DocumentTaxRow[], head: (row: DocumentTaxRow) => object) {
  // The rows of a document differ by rate, but `val` is taken from the first alone. Its `value`
  // has to be that of the whole document, not of one rate.
  return grouped(
    rows,
    ({ id }) => id,
    (own, first) => ({
      ...head(first),
      val: first.value / 100,
      itms: own.map((row, index) => ({ num: index + 1, itm_det: amounts(row) })),
    }),
  );
}

const bill = ({ number, date }: DocumentTaxRow) => ({ inum: number, idt: portalDate(date) });
const note = ({ number, date, pos }: DocumentTaxRow) => ({ ntty: 'C', nt_num: number, nt_dt: portalDate(date), pos });
const regularSupply = ({ pos }: DocumentTaxRow) => ({ pos, rchrg: 'N', inv_typ: 'R' });

/**
 * Numbering comes after the filter, so both lists count from 1. Codes from 99 on are services,
 * which have no unit.
 */
function hsnEntries(rows: readonly HsnRow[], wanted: HsnRow['supply']) {
  return rows
    .filter(({ supply }) => supply === wanted)
    .map((row, index) => ({
      num: index + 1,
      hsn_sc: row.hsn,
      uqc: row.hsn.startsWith('99') ? 'NA' : row.uqc,
      qty: row.qty,
      ...amounts(row),
    }));
}

/**
 * `lastDay` alone names the return period: 2025-06-30 gives 062025.
 */
export function portalFile({ b2b, b2cl, b2cs, cdnr, cdnur, hsn, docs }: Gstr1, gstin: string | null, lastDay: string) {
  return {
    gstin,
    fp: lastDay.slice(5, 7) + lastDay.slice(0, 4),
    b2b: grouped(
      b2b,
      (row) => row.gstin,
      (own, first) => ({ ctin: first.gstin, inv: documents(own, (row) => ({ ...bill(row), ...regularSupply(row) })) }),
    ),
    b2cl: grouped(
      b2cl,
      (row) => row.pos,
      (own, { pos }) => ({ pos, inv: documents(own, bill) }),
    ),
    b2cs: b2cs.map((row) => ({ sply_ty: row.supplyType, pos: row.pos, typ: 'OE', ...amounts(row) })),
    cdnr: grouped(
      cdnr,
      (row) => row.gstin,
      (own, first) => ({ ctin: first.gstin, nt: documents(own, (row) => ({ ...note(row), ...regularSupply(row) })) }),
    ),
    cdnur: documents(cdnur, (row) => ({ ...note(row), typ: 'B2CL' })),
    hsn: { hsn_b2b: hsnEntries(hsn, 'B2B'), hsn_b2c: hsnEntries(hsn, 'B2C') },
    doc_issue: {
      doc_det: grouped(
        docs,
        ({ nature }) => nature,
        (own, { nature }) => ({
          doc_num: DOCUMENT_KINDS[nature],
          docs: own.map(({ from, to, total, cancelled, net }, index) => ({
            num: index + 1,
            from,
            to,
            totnum: total,
            cancel: cancelled,
            net_issue: net,
          })),
        }),
      ),
    },
  };
}
