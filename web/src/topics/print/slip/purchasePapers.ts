/*
 * Builds the papers sent to a supplier: the purchase order, as a page or as a text message, and
 * the debit note. Both pages pass through one shared layout, which takes its labels, extra facts,
 * total amount and closing content from the caller. A null amount removes the money columns from
 * the goods table, and that is how each page is printed without prices. The text message contains
 * no prices at all.
 */
import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { SupplierAddress } from '@mirvo/domain/api/suppliers.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { joinTexts, printRupees } from '../format.ts';
import { block, bold, type Content, labelled } from '../html.ts';
import { type Labels, labelsIn, translated } from '../labels.ts';
import type { ValueRow } from '../table.ts';
import { filledSizes, groupsTableHtml, type PrintedGroup, SIZE_TABLE_CSS, sizeCellLabel } from './groupsTable.ts';
import { DEBIT_NOTE_PRINT_TEXTS, PURCHASE_ORDER_PRINT_TEXTS } from './purchaseLabels.ts';
import {
  slipDocument,
  slipKeyValueTable,
  type SlipShop,
  slipShopHeader,
  slipSides,
  slipSignatures,
  slipTitle,
  slipTotals,
} from './slipKit.ts';
import { formatSlipDate, SLIP_LABELS } from './slipLabels.ts';

interface SupplierPaper {
  number: string;
  date: string;
  status?: string;
  pairs: number;
  supplier: SupplierAddress;
  groups: readonly PrintedGroup[];
}

export interface PurchaseOrderPrintDocument extends SupplierPaper {
  expectedDate?: string | null;
  notes?: string | null;
  amount?: number | null;
}

/** Prints without money when it has no `total`. */
export interface DebitNotePrintDocument extends SupplierPaper, Partial<TaxRow> {
  purchaseNumber?: string | null;
  billNo?: string | null;
  reason?: string | null;
  roundOff?: number | null;
  total?: number | null;
}

/**
 * Taken from the parameters of `groupsTableHtml`, so the labels needed by the table and those
 * needed by the page are checked together.
 */
type PaperLabels = Parameters<typeof groupsTableHtml>[1] &
  Labels<'title' | 'no' | 'date' | 'to' | 'phone' | 'gstin' | 'sign' | 'supplierSign'>;

/**
 * `amount` is the total under the goods and also the switch for the rate and amount columns.
 * `facts` are added below the number and date on the right side. The signatures go into the
 * table's `under` along with the caller's content, so the two stay in that order.
 */
function supplierPaperHtml(
  { number, date, supplier, status, groups, pairs }: SupplierPaper,
  shop: SlipShop,
  lang: PrintLanguage,
  { label, facts, amount, under }: { label: PaperLabels; facts: ValueRow[]; amount?: number | null; under: Content },
): string {
  const page = [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('title'), lang, status === 'CANCELLED'),
    slipSides(
      slipKeyValueTable([
        [label('to'), supplier.name],
        ['', joinTexts(', ', supplier.address, supplier.city)],
        [label('phone'), supplier.phone],
        [label('gstin'), supplier.gstin],
      ]),
      slipKeyValueTable([[label('no'), number], [label('date'), formatSlipDate(date, lang)], ...facts]),
    ),
    groupsTableHtml(groups, label, { pairs, amount }, [under, slipSignatures(label('supplierSign'), label('sign'))]),
  ];
  // Applies to these papers only. `SIZE_TABLE_CSS` has to be added as well, since the goods table
  // relies on it.
  const ownStyles =
    '.sides { grid-template-columns: 1fr 1fr; } .sides > :last-child .k { width: 45%; } .tot td { text-align: right; } .tot .r { width: 34mm; }';
  return slipDocument('A4', lang, `${label('title')} ${number}`, page, ownStyles + SIZE_TABLE_CSS);
}

export function purchaseOrderHtml(
  order: PurchaseOrderPrintDocument,
  shop: SlipShop,
  lang: PrintLanguage,
  { showRates = true } = {},
): string {
  // `showRates` defaults to true, so a caller must pass false to hide prices. That replaces the
  // amount with null and leaves the order itself untouched.
  const label = labelsIn(PURCHASE_ORDER_PRINT_TEXTS, lang);
  return supplierPaperHtml(order, shop, lang, {
    label,
    facts: [[label('expected'), formatSlipDate(order.expectedDate, lang)]],
    amount: showRates ? order.amount : null,
    under: block('note', labelled(bold(label('notes')), order.notes)),
  });
}

/** WhatsApp shows what stands between asterisks in bold. */
export function purchaseOrderText(order: PurchaseOrderPrintDocument, shop: SlipShop, lang: PrintLanguage): string {
  const label = labelsIn(PURCHASE_ORDER_PRINT_TEXTS, lang);
  // Without a date this returns the empty value itself, and the join then leaves out both the
  // label and the separator.
  const dated = (key: 'date' | 'expected', date: string | null | undefined) =>
    date && `${label(key)}: ${formatSlipDate(date, lang)}`;
  // Each group becomes two lines, the article and then its sizes. Two pairs in 7 and three in FREE
  // read "7×2  –×3  = 5".
  const goods = order.groups.flatMap((group) => [
    `*${group.articleNo}* ${group.name} — ${group.colour}`,
    [...filledSizes(group).map((size) => `${sizeCellLabel(size)}×${group.qty[size]}`), `= ${group.pairs}`].join('  '),
  ]);
  // Spreading an empty array adds no line, so the cancelled mark and the notes leave no gap when
  // they do not apply. The empty strings are deliberate blank lines around the goods.
  return [
    `*${label('title')} ${order.number}*`,
    ...(order.status === 'CANCELLED' ? [`*${translated(SLIP_LABELS.cancelled, lang)}*`] : []),
    shop.name,
    joinTexts(' · ', dated('date', order.date), dated('expected', order.expectedDate)),
    '',
    ...goods,
    '',
    `${label('total')}: ${order.pairs} ${label('pairs')}`,
    ...(order.notes ? [`${label('notes')}: ${order.notes}`] : []),
  ].join('\n');
}

export function debitNoteHtml(note: DebitNotePrintDocument, shop: SlipShop, lang: PrintLanguage): string {
  const label = labelsIn(DEBIT_NOTE_PRINT_TEXTS, lang);
  // Zero becomes null before formatting, so it is not handed on as an amount. This matters for the
  // taxes: a supply within one state carries CGST and SGST, one between states IGST, so some of
  // them are normally zero.
  const amount = (paise: number | null | undefined) => printRupees(paise || null);
  // The goods table ends in the taxable value, and the taxes and rounding below lead from it to
  // the grand total. Both depend on `note.total`: when it is null, the table loses its money
  // columns and the totals and words are left out. A total of 0 is not null and keeps them.
  return supplierPaperHtml(note, shop, lang, {
    label,
    facts: [
      [label('against'), note.purchaseNumber],
      [label('billNo'), note.billNo],
      [label('reason'), note.reason],
    ],
    amount: note.total == null ? null : note.taxable,
    under: note.total != null && [
      slipTotals([
        [label('taxable'), amount(note.taxable)],
        ['CGST', amount(note.cgst)],
        ['SGST', amount(note.sgst)],
        ['IGST', amount(note.igst)],
        [label('roundOff'), amount(note.roundOff)],
        [label('grand'), amount(note.total), 'b'],
      ]),
      block('words', labelled(label('words'), amountInWordsWholeRupees(note.total, lang))),
    ],
  });
}
