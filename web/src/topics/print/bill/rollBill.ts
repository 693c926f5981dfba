/*
 * Lays out a bill or an estimate as a single column for a thermal roll and returns the whole page.
 * `thermalBillHtml` settles the labels and whether tax was charged once, and hands them down to
 * the section builders. Wording rules come from the shared bill parts and the markup from the roll
 * kit. No figure is calculated here: amounts print as the document holds them.
 */
import type { BillPrintDocument, BillPrintLine, BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import {
  joinTexts,
  printAmount,
  printDate,
  printDeduction,
  printItemDetail,
  printPercent,
  printRupees,
} from '../format.ts';
import { block, type Content, labelled } from '../html.ts';
import { billLabels, type BillLabelSet } from './billLabels.ts';
import {
  adjustmentRows,
  billTitle,
  compositionNotice,
  lineNotes,
  numberLabel,
  paymentQr,
  paymentRows,
} from './billParts.ts';
import {
  rollExchangePolicy,
  rollHead,
  rollLine,
  rollMeasures,
  rollPage,
  rollRows,
  rollSlabs,
  ruledOff,
} from './rollKit.ts';

/**
 * Rows without a value are left out, so a bill with no customer gets no empty captions. Only the
 * validity date needs a check of the kind.
 */
function facts(doc: BillPrintDocument, label: BillLabelSet): Content {
  return rollRows([
    [numberLabel(doc, label), doc.number, 'b'],
    [label('date'), printDate(doc.date)],
    doc.kind === 'ESTIMATE' && [label('validTill'), printDate(doc.validTill)],
    [label('customer'), doc.customer?.name],
    [label('mobile'), doc.customer?.phone],
    [label('gstin'), doc.customer?.gstin],
    [label('exchangeAgainst'), doc.exchangeAgainst],
  ]);
}

/**
 * Two pairs at 100000 with 20000 off print the multiplication and the deduction beside a total of
 * 180000. The rate follows the tax mode of the bill, not the line's own `gstRateBp`.
 */
function billLine(line: BillPrintLine, taxed: boolean, label: BillLabelSet): Content {
  const arithmetic = joinTexts(
    ' ',
    `${line.qty} × ${printAmount(line.mrp)}`,
    printDeduction(line.discount),
    taxed && `[${printPercent(line.gstRateBp)}]`,
  );
  return rollLine(`${line.articleNo} ${printItemDetail(line)}`, arithmetic, line.total, lineNotes(line, label));
}

/**
 * One test governs the subtotal, the discount and the closing line on savings, so with a discount
 * of 0 none of them prints.
 */
function totals(doc: BillPrintDocument, label: BillLabelSet): Content {
  const discounted = doc.discount > 0;
  return [
    block('', labelled(label('pairs'), doc.pairs)),
    discounted &&
      rollRows([
        [label('subTotal'), printAmount(doc.gross)],
        [label('discount'), printDeduction(doc.discount)],
      ]),
    doc.offers.map((offer) => block('small', `★ ${offer.name}: − ${printAmount(offer.amount)}`)),
    rollRows([...adjustmentRows(doc, label), [label('total'), printRupees(doc.total), 'grand']]),
    block('c small b', discounted && `${label('youSaved')} ${printRupees(doc.discount)}`),
    block('c small', doc.taxMode === 'GST' && doc.priceInclusive && label('inclusive')),
  ];
}

export function thermalBillHtml(doc: BillPrintDocument, options: BillPrintOptions): string {
  const label = billLabels(options.lang);
  const taxed = doc.taxMode === 'GST';
  const title = joinTexts(' · ', billTitle(doc, label), doc.copy === 'DUPLICATE' && label('duplicate'));
  // The code is sized for the roll, 26 mm on THERMAL58 and 30 mm otherwise. It is null for
  // estimates and cancelled bills, which removes its whole block below.
  const qr = paymentQr(doc, options, rollMeasures(options.paper).qrMm);
  // The array order is the order on paper. Sections inside `ruledOff` lose their dashed rule when
  // empty, as the payments of an estimate do, and 0 points earned are turned into null so that no
  // such line prints.
  return rollPage(options, doc.number, [
    rollHead(options, title, doc.cancelled),
    block('c small', doc.kind === 'ESTIMATE' && label('notTaxInvoice')),
    facts(doc, label),
    ruledOff(doc.lines.map((line) => billLine(line, taxed, label))),
    ruledOff(totals(doc, label)),
    taxed && rollSlabs(doc.slabs, doc.interState, label),
    ruledOff(rollRows(paymentRows(doc, options.lang))),
    block('small', labelled(label('pointsEarned'), doc.loyaltyEarned || null)),
    block('small', labelled(label('salesman'), doc.salesmanName)),
    block('c spaced keep', qr && [qr, block('small', `${label('scanToPay')} · ${printRupees(doc.total)}`)]),
    rollExchangePolicy(options),
    block('small', options.terms),
    block('small', compositionNotice(doc, options)),
    block('c small spaced', label('thanks')),
  ]);
}
