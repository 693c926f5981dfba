/*
 * Builds the printed wholesale invoice from a view that already holds its amounts and tax split;
 * the money is laid out here, not worked out. The bill's tax mode chooses between a tax invoice,
 * with a table by HSN code and tax rows, and a bill of supply with a plain subtotal. Small
 * builders make the tax, payment, bank and totals parts, and the last function sets them under the
 * size grid. Parts that do not apply come back as false in place of content.
 */
import type { WholesaleBillPrintView } from '@mirvo/domain/api/wholesale/bills.ts';
import type { HsnSummaryRow } from '@mirvo/domain/billCalculator.ts';
import type { GstSplit } from '@mirvo/domain/gst.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import {
  amountBox,
  amountRows,
  fact,
  grandTotalRow,
  notice,
  sheetFoot,
  sheetHead,
  sheetSignatures,
  taxRows,
  wordsLine,
} from '../bill/sheetKit.ts';
import { joinTexts, printAmount, printDate, printDeduction, printPercent } from '../format.ts';
import { block, bold, html, multiline, type Content } from '../html.ts';
import { billModeLabel } from '../paymentModes.ts';
import { gridTable, type ValueRow } from '../table.ts';
import {
  FIXED_COLUMNS,
  mainFact,
  partyBlock,
  sizeGridTable,
  transportBox,
  wrapPrintDocument,
  type WholesalePrintOptions,
} from './printKit.ts';
import { wholesalePrintLabels, type WholesaleLabels } from './printLabels.ts';

/**
 * Gives false when there are no rows. The table has six columns for a sale between states, with
 * IGST, and seven for one within a state, with CGST and SGST.
 */
function hsnTable({ hsn, interState }: WholesaleBillPrintView['invoice'], label: WholesaleLabels): Content {
  const amount = (head: string, field: keyof GstSplit) => ({
    head,
    className: 'r',
    cell: (row: HsnSummaryRow) => printAmount(row[field]),
  });
  // The literal types let each name serve both as a label key and as the field to read from the
  // row.
  const taxes = interState ? (['igst'] as const) : (['cgst', 'sgst'] as const);
  return (
    hsn.length > 0 &&
    gridTable({
      className: 'slabs',
      rows: hsn,
      columns: [
        { head: label('hsn'), cell: (row) => row.hsn || '—' },
        { head: label('pairs'), className: 'r', cell: (row) => row.qty || null },
        { head: label('gst'), className: 'r', cell: (row) => printPercent(row.rateBp) },
        amount(label('taxableValue'), 'taxable'),
        ...taxes.map((tax) => amount(label(tax), tax)),
        amount(label('tax'), 'gst'),
      ],
    })
  );
}

/**
 * Takes the language and not the ready labels, because the names of the payment modes are looked
 * up by language.
 */
function paymentBox({ payments, credit }: WholesaleBillPrintView, lang: PrintLanguage): Content {
  const label = wholesalePrintLabels(lang);
  // Entries with the mode `UDHAAR` are no payment lines; what stays on credit is printed from
  // `credit` below.
  const paid = payments
    .filter(({ mode }) => mode !== 'UDHAAR')
    .map(({ mode, txnRef, amount }): ValueRow => [
      [billModeLabel(mode, lang), txnRef && html` <small>(${txnRef})</small>`],
      printAmount(amount),
    ]);
  // The credit and its due date appear together or not at all. The party's whole balance has a
  // test of its own, so it can also appear on a bill that was paid in full.
  return amountBox(label('payment'), [
    ...paid,
    credit.amount !== 0 && [label('onCredit'), bold(printAmount(credit.amount))],
    credit.amount !== 0 && [label('dueDate'), bold(printDate(credit.dueDate))],
    credit.partyOutstanding !== 0 && [label('partyDue'), printAmount(credit.partyOutstanding)],
  ]);
}

/**
 * The list of accounts may be absent, and an account without a name is left out.
 */
function bankBox({ bankAccounts, upiId }: WholesaleBillPrintView['settings'], label: WholesaleLabels): Content {
  const accounts = (bankAccounts ?? []).filter((account) => account.name);
  const lines = accounts.map((account) =>
    joinTexts(
      ' · ',
      account.name,
      account.accountLast4 && `${label('account')} ${account.accountLast4}`,
      account.upiId && `${label('upi')} ${account.upiId}`,
    ),
  );
  // The shop's own UPI ID gets a line unless a listed account already shows it. With no accounts
  // `every` is true, so the ID alone is enough to bring up the box.
  if (upiId && accounts.every((account) => account.upiId !== upiId)) lines.push(`${label('upi')}: ${upiId}`);
  return lines.length > 0 && block('box', [block('b', label('bank')), lines.map((line) => block('', line))]);
}

/**
 * Sets, cartons, charges and rounding are passed on as null when they are zero. A negative
 * rounding is kept, since only zero is turned into null. A taxed bill gets the tax rows in the
 * place where another bill has one subtotal from `taxable`.
 */
function totalsTable({ invoice, packing }: WholesaleBillPrintView, label: WholesaleLabels): Content {
  const subTotal: ValueRow = [label('subTotal'), printAmount(invoice.taxable)];
  return amountRows([
    [label('totalPairs'), packing.pairs],
    [label('sets'), packing.sets || null],
    [label('cartons'), packing.cartons || null],
    [label('discount'), printDeduction(invoice.discount ?? 0)],
    ...(invoice.taxMode === 'GST' ? taxRows(invoice, label) : [subTotal]),
    [label('freightCharges'), printAmount(invoice.charges || null)],
    [label('roundOff'), printAmount(invoice.roundOff || null)],
    grandTotalRow(label('total'), invoice.total),
  ]);
}

export function buildWholesaleInvoiceHtml(view: WholesaleBillPrintView, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  const { invoice, settings } = view;
  // The title, the HSN table and the rows of the totals must agree, so they all follow the bill's
  // own tax mode and not the shop's setting. The setting matters only for the composition notice,
  // which needs an untaxed bill as well.
  const taxed = invoice.taxMode === 'GST';
  // Any copy other than `DUPLICATE` is titled as the original, and a void bill is marked in the
  // same way as a cancelled one. Optional facts such as the agent are handed on even when they are
  // missing.
  return wrapPrintDocument(options, invoice.number, view.sizeColumns.length + FIXED_COLUMNS, [
    sheetHead(options, {
      title: label(taxed ? 'taxInvoice' : 'billOfSupply'),
      subtitle: label(view.copy === 'DUPLICATE' ? 'duplicate' : 'original'),
      cancelled: invoice.status === 'CANCELLED' || invoice.status === 'VOID',
    }),
    partyBlock(label, invoice.customer, [
      mainFact(label('billNo'), invoice.number),
      fact(label('date'), printDate(invoice.date)),
      fact(label('placeOfSupply'), invoice.placeOfSupply && stateNamed(invoice.placeOfSupply)),
      fact(label('orderNo'), invoice.extra?.salesOrderNo),
      fact(label('challanNo'), invoice.extra?.challanNo),
      fact(label('agent'), view.agentName),
    ]),
    sizeGridTable(label, view, [
      sheetFoot(
        [
          transportBox(label, view.transport, view.packing.cartons),
          taxed && hsnTable(invoice, label),
          wordsLine(invoice.total, options.lang, view.amountInWords),
          paymentBox(view, options.lang),
          bankBox(settings, label),
        ],
        totalsTable(view, label),
      ),
      notice(label('terms'), multiline(settings.invoiceTerms)),
      notice(label('note'), invoice.notes),
      block('notice', !taxed && settings.gstMode === 'COMPOSITION' && label('composition')),
      sheetSignatures(options, label('receiverSign')),
    ]),
  ]);
}
