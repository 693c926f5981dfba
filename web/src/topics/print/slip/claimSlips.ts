/*
 * Builds two papers about defective pairs: the slip a customer gets for one claim, and the list
 * that goes to a supplier with a batch of claims. Both start from the same pair fields, so small
 * text helpers word the article and the problem alike on each paper. The exported functions look
 * up labels in the print language, arrange rows and tables with the slip kit, and return the
 * finished document as an HTML string. Figures such as the number of pairs and the batch value are
 * printed as given and are not added up from the claims.
 */
import { shownSize } from '@mirvo/domain/footwear.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { joinTexts, printRupees } from '../format.ts';
import { block, type Content, LINE_BREAK, prefixed } from '../html.ts';
import { findLabel, labelsIn, translated } from '../labels.ts';
import { gridTable, SERIAL_COLUMN } from '../table.ts';
import { CLAIM_SLIP_LABELS, DEFECT_NAMES } from './claimLabels.ts';
import {
  signedBy,
  slipDocument,
  slipKeyValueTable,
  slipNote,
  type SlipOptions,
  type SlipShop,
  slipShopHeader,
  slipSides,
  slipSignatures,
  slipTitle,
} from './slipKit.ts';
import { formatSlipDate } from './slipLabels.ts';

type Text = string | null;

/** What both papers read of a claim. */
interface ClaimedPair {
  number: string;
  articleNo?: Text;
  articleName?: Text;
  colour?: Text;
  size?: Text;
  defectType?: Text;
  description?: Text;
  invoiceNo?: Text;
  billDate?: Text;
}

export interface ClaimSlip extends ClaimedPair {
  date: string;
  customerName?: Text;
  customerPhone?: Text;
  /**
   * When true, the words for out of warranty take the place of the date, even if `warrantyUntil`
   * is filled.
   */
  outOfWarranty?: boolean;
  warrantyUntil?: Text;
  staffName?: Text;
  /**
   * Counts as OPEN when left out. CANCELLED is passed on to the title, and the footer asking the
   * customer to keep the slip is for OPEN claims only. A claim in another status gets neither.
   */
  customerStatus?: string;
}

export interface SupplierClaimList {
  /** `value` is missing for staff who may not see costs, and the list then carries no money. */
  batch: {
    number: string;
    date: string;
    courier?: Text;
    lrNo?: Text;
    pairs: number;
    value?: number | null;
    note?: Text;
  };
  supplier?: { name: string; phone?: Text; gstin?: Text; address?: Text } | null;
  /**
   * A `cost` may be missing on one claim while the batch still has a value. The value column
   * depends on the batch alone.
   */
  claims: readonly (ClaimedPair & { cost?: number | null })[];
}

function articleText(claim: ClaimedPair): string {
  return joinTexts(' ', claim.articleNo, claim.articleName);
}

/**
 * Absent parts are skipped together with their separator, so a claim with only an article number
 * and a size reads as "D10 · 7", with no empty slot for the colour.
 */
function claimPairText(claim: ClaimedPair): string {
  return joinTexts(' · ', articleText(claim), claim.colour, shownSize(claim.size));
}

/**
 * A defect type without a label of its own falls back to the name for OTHER, so the text before
 * the dash is there even when the type is missing or unknown. The free description follows if
 * there is one.
 */
function problemText({ defectType, description }: ClaimedPair, lang: PrintLanguage): string {
  return joinTexts(
    ' — ',
    findLabel(DEFECT_NAMES, defectType, lang) ?? translated(DEFECT_NAMES.OTHER, lang),
    description,
  );
}

export function claimSlipHtml(claim: ClaimSlip, shop: SlipShop, { paper, lang }: SlipOptions): string {
  const label = labelsIn(CLAIM_SLIP_LABELS, lang);
  const { customerStatus = 'OPEN' } = claim;
  return slipDocument(paper, lang, `${label('slip')} ${claim.number}`, [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('slip'), lang, customerStatus === 'CANCELLED'),
    slipKeyValueTable([
      [label('no'), claim.number],
      [label('date'), formatSlipDate(claim.date, lang)],
      [label('customer'), claim.customerName],
      [label('phone'), claim.customerPhone],
      [label('bill'), claim.invoiceNo],
      [label('billDate'), formatSlipDate(claim.billDate, lang)],
      [label('pair'), claimPairText(claim)],
      [label('problem'), problemText(claim, lang)],
      [label('warrantyTill'), claim.outOfWarranty ? label('outOf') : formatSlipDate(claim.warrantyUntil, lang)],
    ]),
    slipSignatures(label('sign'), signedBy(label('forShop'), claim.staffName)),
    block('foot', customerStatus === 'OPEN' && label('keep')),
  ]);
}

/**
 * `under` is handed to the table and not placed after it, so the request, the note and the
 * signatures belong to the table's own layout. The total label takes its count from `batch.pairs`,
 * not from the number of rows.
 */
function claimsTable({ batch, claims }: SupplierClaimList, lang: PrintLanguage, under: Content): Content {
  const label = labelsIn(CLAIM_SLIP_LABELS, lang);
  return gridTable({
    className: 'sub',
    rows: claims,
    under,
    totalLabel: `${label('total')}: ${batch.pairs} ${label('pairs')}`,
    columns: [
      SERIAL_COLUMN,
      { head: label('claim'), className: 'whole', cell: (claim) => claim.number },
      { head: label('article'), className: 'name', cell: articleText },
      { head: label('colour'), className: 'name', cell: (claim) => claim.colour },
      { head: label('size'), cell: (claim) => shownSize(claim.size) },
      { head: label('problem'), cell: (claim) => problemText(claim, lang) },
      {
        head: label('bill'),
        className: 'whole',
        // The bill number and its date share one cell, with the date on a second line, which saves
        // a column.
        cell: (claim) => [claim.invoiceNo, prefixed(LINE_BREAK, formatSlipDate(claim.billDate, lang))],
      },
      batch.value != null && {
        head: label('value'),
        className: 'r',
        cell: (claim) => printRupees(claim.cost),
        total: printRupees(batch.value),
      },
    ],
  });
}

/** The list that travels with a parcel of defective pairs, always on A4. */
export function supplierClaimListHtml(list: SupplierClaimList, shop: SlipShop, lang: PrintLanguage): string {
  const label = labelsIn(CLAIM_SLIP_LABELS, lang);
  const { batch, supplier } = list;
  // The address has no label of its own, so its row has an empty head and reads as a continuation
  // of the rows above.
  const addressee = slipKeyValueTable([
    [label('to'), supplier?.name],
    [label('phone'), supplier?.phone],
    [label('gstin'), supplier?.gstin],
    ['', supplier?.address],
  ]);
  const parcel = slipKeyValueTable([
    [label('no'), batch.number],
    [label('date'), formatSlipDate(batch.date, lang)],
    [label('courier'), batch.courier],
    [label('lr'), batch.lrNo],
  ]);
  return slipDocument('A4', lang, `${label('list')} ${batch.number}`, [
    slipShopHeader(shop, label('gstin')),
    block('title', label('list')),
    slipSides(addressee, parcel),
    claimsTable(list, lang, [
      block('note', label('ask')),
      slipNote(label('note'), batch.note),
      slipSignatures(label('received'), label('forShop')),
    ]),
  ]);
}
