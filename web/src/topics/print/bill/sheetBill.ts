/*
 * Lays out a bill for an A4 or A5 sheet and returns the complete HTML page. The head, the customer
 * with the bill's facts and the line table follow each other, and all that comes after the lines
 * is handed to that table as the content under it, so that the page styles can keep it with the
 * last row. Labels are looked up in the language of the options. Optional parts evaluate to
 * `false` or a blank value, which the template helpers print as nothing, so no piece has to tell
 * its neighbours that it is absent.
 */
import type { BillPrintDocument, BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import { printAmount, printDate, printDeduction, printItemDetail, printPercent, printRupees } from '../format.ts';
import { block, bold, type Content, html, labelled, multiline, prefixed } from '../html.ts';
import { gridTable, SERIAL_COLUMN } from '../table.ts';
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
import * as sheet from './sheetKit.ts';

/**
 * The kind is tested before the copy, so an estimate never reads as an original or a duplicate.
 * Any copy value other than `DUPLICATE` prints as the original.
 */
function copyLine(doc: BillPrintDocument, label: BillLabelSet): string {
  if (doc.kind === 'ESTIMATE') return label('notTaxInvoice');
  return label(doc.copy === 'DUPLICATE' ? 'duplicate' : 'original');
}

/**
 * `sheet.fact` drops its caption when the value is blank, so an interstate bill without a place of
 * supply shows no empty caption.
 */
function facts(doc: BillPrintDocument, label: BillLabelSet): Content {
  return [
    sheet.fact(numberLabel(doc, label), html`<span class="number whole">${doc.number}</span>`),
    sheet.fact(label('date'), printDate(doc.date)),
    doc.kind === 'ESTIMATE' && sheet.fact(label('validTill'), printDate(doc.validTill)),
    doc.interState && sheet.fact(label('placeOfSupply'), doc.placeOfSupply && stateNamed(doc.placeOfSupply)),
    block('b', prefixed(`${label('exchangeAgainst')} `, doc.exchangeAgainst)),
  ];
}

/**
 * The two tax columns become `false` unless the bill's own tax mode is GST, which leaves MRP,
 * discount and amount side by side. A line discount of 0 gives an empty cell, where
 * `printAmount(0)` would print 0.00.
 */
function linesTable(doc: BillPrintDocument, label: BillLabelSet, under: Content): Content {
  const taxed = doc.taxMode === 'GST';
  return gridTable({
    rows: doc.lines,
    under,
    totalLabel: label('pairs'),
    columns: [
      SERIAL_COLUMN,
      {
        head: label('item'),
        className: 'item',
        // The plain space keeps the article number and the detail from running together, as both
        // stand inline. The notes get a block of their own below, which disappears when there are
        // none.
        cell: (line) => [
          bold(line.articleNo),
          ' ',
          printItemDetail(line),
          block('small grey', lineNotes(line, label, '★ ')),
        ],
      },
      { head: label('hsn'), className: 'c', cell: (line) => line.hsn },
      { head: label('qty'), className: 'r', cell: (line) => line.qty, total: doc.pairs },
      { head: label('mrp'), className: 'r', cell: (line) => printAmount(line.mrp) },
      { head: label('disc'), className: 'r', cell: (line) => line.discount !== 0 && printAmount(line.discount) },
      taxed && { head: label('taxable'), className: 'r', cell: (line) => printAmount(line.taxable) },
      taxed && { head: label('gst'), className: 'r', cell: (line) => printPercent(line.gstRateBp) },
      {
        head: label('amount'),
        className: 'r b',
        // This total adds up the lines before any bill-level adjustment, so it may differ from the
        // grand total: 3,599.10 + 298.00 gives 3,897.10 here, while a round-off of -0.10 makes the
        // bill 3,897.00.
        cell: (line) => printAmount(line.total),
        total: printAmount(sumOf(doc.lines, (line) => line.total)),
      },
    ],
  });
}

/**
 * Fills the left side of the foot. Points of 0 are turned into `null` first, because the number 0
 * counts as content and would print as a line of its own.
 */
function remarks(doc: BillPrintDocument, { lang }: BillPrintOptions): Content {
  const label = billLabels(lang);
  return [
    sheet.amountBox(
      label('offers'),
      doc.offers.map((offer) => [`★ ${offer.name}`, `− ${printAmount(offer.amount)}`]),
      block('small', labelled(label('coupon'), doc.couponCode)),
    ),
    doc.taxMode === 'GST' && [
      sheet.slabTable(doc.slabs, doc.interState, label),
      block('small', doc.priceInclusive && label('inclusive')),
    ],
    sheet.wordsLine(doc.total, lang, doc.amountInWords),
    sheet.amountBox(
      label('payment'),
      paymentRows(doc, lang, (reference) => html`<small>${reference}</small>`),
    ),
    block('small', [
      block('', labelled(label('pointsEarned'), bold(doc.loyaltyEarned || null))),
      block('', labelled(label('salesman'), doc.salesmanName)),
      block('', labelled(label('billedBy'), doc.cashierName)),
    ]),
  ];
}

/**
 * The rows run in the order of the sum: with 3,333.88 taxable, CGST and SGST of 281.61 each and
 * -0.10 round-off, the total is 3,897.00. The caption and amount beside the QR symbol hang on
 * `qr`, so they go when `paymentQr` yields nothing.
 */
function totals(doc: BillPrintDocument, options: BillPrintOptions): Content {
  const label = billLabels(options.lang);
  const qr = paymentQr(doc, options, sheet.sheetMeasures(options.paper).qrMm);
  return [
    sheet.amountRows([
      [label('subTotal'), printAmount(doc.gross)],
      [label('discount'), printDeduction(doc.discount)],
      ...(doc.taxMode === 'GST' ? sheet.taxRows(doc, label) : []),
      ...adjustmentRows(doc, label),
      sheet.grandTotalRow(label('total'), doc.total),
    ]),
    block('saved end b', doc.discount > 0 && `${label('youSaved')} ${printRupees(doc.discount)}`),
    block('qr', qr && [qr, block('small', [label('scanToPay'), block('b', printRupees(doc.total))])]),
  ];
}

export function sheetBillHtml(doc: BillPrintDocument, options: BillPrintOptions): string {
  const label = billLabels(options.lang);
  return sheet.sheetPage(options, doc.number, [
    sheet.sheetHead(options, {
      title: billTitle(doc, label),
      subtitle: copyLine(doc, label),
      cancelled: doc.cancelled,
    }),
    sheet.sheetMeta(doc.customer, facts(doc, label), label),
    linesTable(doc, label, [
      sheet.sheetFoot(remarks(doc, options), totals(doc, options)),
      sheet.notice(label('exchangePolicy'), options.exchangePolicy),
      sheet.notice(label('terms'), multiline(options.terms)),
      block('notice', doc.notes),
      block('notice', compositionNotice(doc, options)),
      sheet.sheetSignatures(options),
      block('thanks', label('thanks')),
    ]),
  ]);
}
