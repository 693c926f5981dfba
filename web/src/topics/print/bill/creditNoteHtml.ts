/*
 * Renders a credit note as a complete HTML page, on a thermal roll or on a sheet, with
 * `creditNoteHtml` choosing by the paper. Both layouts take the reasons, totals, use of the credit
 * and closing notes from the same helpers, so a change there shows on both papers. The helpers
 * look up their words by language through `wordsIn`. Rows and pieces whose condition fails are
 * passed on as `false` or empty and print nothing, and the tax parts all hang on a `taxMode` of
 * 'GST'.
 */
import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import type { BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import type { CreditNotePrintView, PrintedCreditNote, PrintedCreditNoteLine } from '@mirvo/domain/api/creditNotes.ts';
import { gstOf, sumOf } from '@mirvo/domain/gst.ts';
import { isThermalPaper, type PrintLanguage } from '@mirvo/domain/print.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import { joinTexts, printAmount, printDate, printItemDetail, printPercent } from '../format.ts';
import { block, bold, type Content, html, labelled, prefixed } from '../html.ts';
import { findLabel, labelsIn } from '../labels.ts';
import { billModeLabel } from '../paymentModes.ts';
import { gridTable, SERIAL_COLUMN, type ValueRow } from '../table.ts';
import { billLabels } from './billLabels.ts';
import { CREDIT_NOTE_PRINT_TEXTS } from './creditNoteLabels.ts';
import { rollHead, rollLine, rollPage, rollRows, ruledOff } from './rollKit.ts';
import * as sheet from './sheetKit.ts';

/**
 * Just the parts of the print view that the layouts read, so a caller can pass an object without
 * the rest.
 */
type View = Pick<CreditNotePrintView, 'creditNote' | 'lines' | 'copy' | 'amountInWords'>;

/**
 * `text` finds the words that belong to credit notes, `label` those shared with bills.
 */
const wordsIn = (lang: PrintLanguage) => ({ text: labelsIn(CREDIT_NOTE_PRINT_TEXTS, lang), label: billLabels(lang) });

/** A reason or kind that this version does not know prints as nothing. */
const codeText = (code: string, lang: PrintLanguage) => findLabel(CREDIT_NOTE_PRINT_TEXTS, code, lang) ?? '';

function reasonText({ reason }: PrintedCreditNoteLine, lang: PrintLanguage): string {
  return `${wordsIn(lang).text('reason')}: ${codeText(reason, lang)}`;
}

/**
 * Accounts for where the credit went: into an exchange, against udhaar, back as a refund, or still
 * open as balance. A use with an amount of 0 gets no row, so a note of 100000 refunded in full
 * prints the refund alone.
 */
function creditUse(note: PrintedCreditNote, lang: PrintLanguage): ValueRow[] {
  const { text } = wordsIn(lang);
  // `refunds` may be null; the names then join to an empty string, and the refund row prints
  // without brackets.
  const modes = (note.refunds ?? []).map(({ mode }) => billModeLabel(mode, lang)).join(', ');
  // The brackets depend on the detail at both ends: `prefixed` drops the opening one and `detail
  // &&` the closing one when there is none. A refund by two modes prints its caption and then both
  // names, separated by a comma, in one pair of brackets.
  const entry = (caption: string, amount: number, detail?: Content): ValueRow =>
    amount > 0 && [[caption, prefixed(' (', detail), detail && ')'], printAmount(amount)];
  const exchangeBill = note.exchangeInvoiceNo && html`<span class="whole">${note.exchangeInvoiceNo}</span>`;
  return [
    entry(text('usedOnExchange'), note.usedOnExchange, exchangeBill),
    entry(text('udhaarAdjusted'), note.udhaarAdjusted),
    entry(text('refunded'), note.refundAmount, modes),
    entry(text('balance'), note.balanceAmount),
  ];
}

/**
 * The order is that of the sum: taxes, then the round-off, then the total. A note without GST
 * starts at the round-off, which may be negative and is therefore compared with 0.
 */
function totalRows(note: PrintedCreditNote, lang: PrintLanguage): ValueRow[] {
  const { text, label } = wordsIn(lang);
  return [
    ...(note.taxMode === 'GST' ? sheet.taxRows(note, label) : []),
    note.roundOff !== 0 && [label('roundOff'), printAmount(note.roundOff)],
    sheet.grandTotalRow(text('credit'), note.total),
  ];
}

/**
 * The balance note appears only while some credit is left. `remark` comes from the sheet layout
 * alone; the roll leaves it undefined, and its line is dropped.
 */
function closingNotes(note: PrintedCreditNote, lang: PrintLanguage, remark?: string | null): Content {
  const { text } = wordsIn(lang);
  return [note.balanceAmount > 0 && text('balanceNote'), remark, labelled(text('receivedBy'), note.staffName)].map(
    (line) => block('small', line),
  );
}

/**
 * One row for each tax rate, with the taxable value at the left. Supply to another state shows
 * IGST alone; otherwise a tax of 5000 shows as CGST 2500 + SGST 2500. Missing slabs give no rows,
 * and `rollNote` then drops the heading and the rule above them too.
 */
function rollSlabRows({ slabs, interState }: PrintedCreditNote, lang: PrintLanguage): Content {
  const { label } = wordsIn(lang);
  return rollRows(
    (slabs ?? []).map((slab) => {
      const part = (name: 'cgst' | 'sgst' | 'igst') => `${label(name)} ${printAmount(slab[name])}`;
      const taxable = `${printPercent(slab.rateBp)} · ${label('taxable')} ${printAmount(slab.taxable)}`;
      return [
        html`<span class="whole">${taxable}</span>`,
        interState ? part('igst') : `${part('cgst')} + ${part('sgst')}`,
        'small',
      ];
    }),
  );
}

/**
 * The note as one narrow column. `noBill` takes the place of the bill number: it prints exactly
 * when `invoiceNo` is empty, which is also when the row for that number has no value. Words for
 * the amount that come with the view win, and are worked out from the total only when missing or
 * empty.
 */
function rollNote({ creditNote: note, lines, copy, amountInWords }: View, options: BillPrintOptions): string {
  const { lang } = options;
  const { text, label } = wordsIn(lang);
  const taxed = note.taxMode === 'GST';
  // Two pairs at 45000 paise print as `2 ×` the price of one, followed by the GST rate in square
  // brackets if the note is taxed. A line with a quantity of 0 leaves out the multiplication.
  const arithmetic = ({ qty, paidPerPair, gstRateBp }: PrintedCreditNoteLine) =>
    joinTexts(' ', qty > 0 && `${qty} × ${printAmount(paidPerPair)}`, taxed && `[${printPercent(gstRateBp)}]`);
  return rollPage(options, note.number, [
    rollHead(
      options,
      joinTexts(' · ', text('title'), copy === 'DUPLICATE' && label('duplicate')),
      note.status === 'CANCELLED',
    ),
    rollRows([
      [text('cnNo'), note.number, 'b'],
      [label('date'), printDate(note.date)],
      [text('againstBill'), note.invoiceNo],
      [text('billDate'), printDate(note.invoiceDate)],
    ]),
    block('small b', !note.invoiceNo && text('noBill')),
    rollRows([
      [label('customer'), note.customer?.name],
      [label('mobile'), note.customer?.phone],
    ]),
    ruledOff(
      lines.map((line) =>
        rollLine([line.articleNo, ' ', printItemDetail(line)], arithmetic(line), line.total, reasonText(line, lang)),
      ),
    ),
    ruledOff([block('', labelled(text('returned'), note.pairs)), rollRows(totalRows(note, lang))]),
    block('small', amountInWords || amountInWordsWholeRupees(note.total, lang)),
    taxed && ruledOff(prefixed(block('small b', text('gstReversed')), rollSlabRows(note, lang))),
    ruledOff(rollRows(creditUse(note, lang))),
    block('spaced', closingNotes(note, lang)),
    block('c small spaced', label('thanks')),
  ]);
}

/**
 * The facts beside the customer on a sheet. The place of supply matters only between states, and
 * its stored code is turned into a name by `stateNamed`.
 */
function sheetFacts(note: PrintedCreditNote, lang: PrintLanguage): Content {
  const { text, label } = wordsIn(lang);
  return [
    sheet.fact(text('cnNo'), html`<span class="number whole">${note.number}</span>`),
    sheet.fact(label('date'), printDate(note.date)),
    sheet.fact(text('againstBill'), note.invoiceNo),
    sheet.fact(text('billDate'), printDate(note.invoiceDate)),
    block('b', !note.invoiceNo && text('noBill')),
    sheet.fact(text('exchangeBill'), note.exchangeInvoiceNo),
    note.interState && sheet.fact(label('placeOfSupply'), note.placeOfSupply && stateNamed(note.placeOfSupply)),
  ];
}

/**
 * `under` is handed to the table itself and not set after it; `sheetNote` passes the totals, the
 * exchange policy and the signatures this way.
 */
function sheetLines({ creditNote: note, lines }: View, lang: PrintLanguage, under: Content): Content {
  const { text, label } = wordsIn(lang);
  const taxed = note.taxMode === 'GST';
  // Makes a right-aligned column of money, so those columns differ only in their heading and the
  // value they read.
  const amount = (head: string, value: (line: PrintedCreditNoteLine) => number) => ({
    head,
    className: 'r',
    cell: (line: PrintedCreditNoteLine) => printAmount(value(line)),
  });
  // Without GST the taxable, rate and tax columns become `false` and drop out. The last column
  // spreads `amount(...)` first so that its bold class and total win. That total adds up the
  // lines, while `note.total` is printed by `totalRows` after the round-off.
  return gridTable({
    rows: lines,
    under,
    totalLabel: text('returned'),
    columns: [
      SERIAL_COLUMN,
      {
        head: label('item'),
        className: 'item',
        cell: (line) => [bold(line.articleNo), ' ', printItemDetail(line), block('small grey', reasonText(line, lang))],
      },
      { head: label('hsn'), className: 'c', cell: (line) => line.hsn },
      { head: label('qty'), className: 'r', cell: (line) => line.qty, total: note.pairs },
      amount(text('paid'), (line) => line.paidPerPair),
      taxed && amount(label('taxable'), (line) => line.taxable),
      taxed && { head: label('gst'), className: 'r', cell: (line) => printPercent(line.gstRateBp) },
      taxed && amount(label('tax'), gstOf),
      {
        ...amount(label('amount'), (line) => line.total),
        className: 'r b',
        total: printAmount(sumOf(lines, (line) => line.total)),
      },
    ],
  });
}

function sheetNote(view: View, options: BillPrintOptions): string {
  const { creditNote: note, copy, amountInWords } = view;
  const { lang } = options;
  const { text, label } = wordsIn(lang);
  // These go into the foot together with the totals. The slab heading disappears when there are no
  // slabs, and its bracket about the rate needs a bill to refer to. Only this layout passes the
  // note's own `notes` on as a remark.
  const remarks = [
    note.taxMode === 'GST' && [
      prefixed(
        block('', [bold(text('gstReversed')), note.invoiceNo && ` (${text('atRate')})`]),
        sheet.slabTable(note.slabs ?? [], note.interState, label),
      ),
      block('small', note.priceInclusive && label('inclusive')),
    ],
    sheet.wordsLine(note.total, lang, amountInWords),
    sheet.amountBox(text('creditUse'), creditUse(note, lang)),
    closingNotes(note, lang, note.notes),
  ];
  // The subtitle names the copy in either case, original or duplicate, whereas the roll marks
  // duplicates only.
  return sheet.sheetPage(options, note.number, [
    sheet.sheetHead(options, {
      title: text('title'),
      subtitle: `${codeText(note.kind, lang)} · ${label(copy === 'DUPLICATE' ? 'duplicate' : 'original')}`,
      cancelled: note.status === 'CANCELLED',
    }),
    sheet.sheetMeta(note.customer, sheetFacts(note, lang), label),
    sheetLines(view, lang, [
      sheet.sheetFoot(remarks, sheet.amountRows(totalRows(note, lang))),
      sheet.notice(label('exchangePolicy'), options.exchangePolicy),
      sheet.sheetSignatures(options),
    ]),
  ]);
}

export function creditNoteHtml(view: View, options: BillPrintOptions): string {
  return isThermalPaper(options.paper) ? rollNote(view, options) : sheetNote(view, options);
}
