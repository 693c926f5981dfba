/*
 * Holds the wording and the printing rules of a bill that do not depend on its layout. The
 * functions keep no state: they take the document with a label lookup or the print options, and
 * return text, rows or content for the layout to place. A condition that fails leaves `false` or
 * null in place of a row or piece, and the layout then prints nothing there.
 */
import type { BillPrintDocument, BillPrintLine, BillPrintOptions, BillPrintShop } from '@mirvo/domain/api/billPrint.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { qrSvg, upiPayLink } from '@mirvo/domain/qr.ts';
import { joinDistinctParts, joinTexts, printAmount, printDate } from '../format.ts';
import { type Content, type Html, prefixed, trustedHtml } from '../html.ts';
import { billModeLabel } from '../paymentModes.ts';
import type { ValueRow } from '../table.ts';
import { billLabels, type BillLabelSet } from './billLabels.ts';

export function shopAddress(shop: BillPrintShop): string {
  return joinDistinctParts(shop.address, shop.city, shop.state, shop.pincode);
}

/**
 * The kind decides before the tax mode, so an estimate with GST is still titled an estimate. Any
 * other bill without GST is a bill of supply.
 */
export function billTitle(doc: Pick<BillPrintDocument, 'kind' | 'taxMode'>, label: BillLabelSet): string {
  if (doc.kind === 'ESTIMATE') return label('estimate');
  return label(doc.taxMode === 'GST' ? 'taxInvoice' : 'billOfSupply');
}

/** A tax invoice has charged its tax, whatever the shop's scheme has become since. */
export function compositionNotice({ taxMode }: BillPrintDocument, options: BillPrintOptions): Content {
  return taxMode === 'NONE' && options.composition && billLabels(options.lang)('composition');
}

export function numberLabel(doc: BillPrintDocument, label: BillLabelSet): string {
  return label(doc.kind === 'ESTIMATE' ? 'estimateNo' : 'billNo');
}

/**
 * `seconds` and `oldMrp` act as flags and print just their label, while the offer prints its name
 * and the warranty its last day.
 */
export function lineNotes(line: BillPrintLine, label: BillLabelSet, offerMark = ''): string {
  return joinTexts(
    ' · ',
    line.offerName && offerMark + line.offerName,
    line.seconds && label('seconds'),
    line.oldMrp && label('oldMrp'),
    line.warrantyTill && `${label('warranty')} ${printDate(line.warrantyTill)}`,
  );
}

/** What lies between the lines and the total. */
export function adjustmentRows(doc: BillPrintDocument, label: BillLabelSet): ValueRow[] {
  // Compared with 0 and not tested for being positive, since rounding down gives a negative
  // round-off: −40 still needs its row.
  return [
    doc.charges !== 0 && [label('charges'), printAmount(doc.charges)],
    doc.roundOff !== 0 && [label('roundOff'), printAmount(doc.roundOff)],
  ];
}

/** How the bill was paid. `reference` sets a payment's bracketed reference in the type that the layout wants. */
export function paymentRows(
  doc: BillPrintDocument,
  lang: PrintLanguage,
  reference: (text: string) => Html | string = (text) => text,
): ValueRow[] {
  // A bill without payments gets no rows at all, the due date included.
  if (doc.payments.length === 0) return [];
  const label = billLabels(lang);
  // Cash given and change appear together or not at all: 100000 received with 5000 returned prints
  // both, exact cash neither.
  const gaveChange = Boolean(doc.changeReturned);
  return [
    ...doc.payments.map(({ mode, txnRef, amount }): ValueRow => [
      [billModeLabel(mode, lang), prefixed(' ', txnRef && reference(`(${txnRef})`))],
      printAmount(amount),
    ]),
    gaveChange && [label('cashGiven'), printAmount(doc.cashReceived ?? 0)],
    gaveChange && [label('change'), printAmount(doc.changeReturned)],
    Boolean(doc.udhaarAmount) && [label('dueDate'), printDate(doc.dueDate)],
  ];
}

/** Nobody should pay against an estimate or a cancelled bill, so those carry no symbol. */
export function paymentQr(doc: BillPrintDocument, options: BillPrintOptions, sizeMm: number): Html | null {
  if (doc.kind === 'ESTIMATE' || doc.cancelled) return null;
  // When no link can be made the result is null, and the roll then drops the caption along with
  // the code.
  const link = upiPayLink(options.upiId, options.shop.name, doc.total, doc.number);
  return link ? trustedHtml(qrSvg(link, sizeMm)) : null;
}
