/*
 * Lays out the A4 challan for stock moved from one place to another. transferChallanHtml goes in
 * one pass from the challan to a page: heading, facts in two columns, the two places, then the
 * table of goods, which receives the notes and signatures as its last argument. The same layout
 * serves before and after receipt, since the rows about receiving depend on values that may still
 * be empty.
 */
import type { StockTransfer } from '@mirvo/domain/api/transfers.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { block, bold, labelled } from '../html.ts';
import { labelsIn } from '../labels.ts';
import { groupsTableHtml, SIZE_TABLE_CSS, type PrintedGroup } from './groupsTable.ts';
import {
  slipDocument,
  slipKeyValueTable,
  slipShopHeader,
  slipSides,
  slipSignatures,
  slipTitle,
  type SlipShop,
} from './slipKit.ts';
import { formatSlipDate } from './slipLabels.ts';
import { TRANSFER_CHALLAN_TEXTS } from './transferLabels.ts';

type Place = { name: string; address?: string | null };

/**
 * Pick keeps these fields in step with StockTransfer, while the places, groups and value are
 * supplied by the caller.
 */
export interface TransferChallan extends Pick<
  StockTransfer,
  | 'number'
  | 'date'
  | 'status'
  | 'pairs'
  | 'lossPairs'
  | 'cartons'
  | 'carrier'
  | 'notes'
  | 'receivedOn'
  | 'receiveNote'
  | 'staffName'
> {
  /** At cost. Null leaves the money columns out. */
  value: number | null;
  from: Place;
  to: Place;
  groups: readonly PrintedGroup[];
}

/**
 * slipDocument adds these after the shared slip styles, so a rule here wins over one of equal
 * specificity there.
 */
const STYLES = `${SIZE_TABLE_CSS}
  .places { display: grid; grid-template-columns: 1fr 1fr; gap: 8px; margin-bottom: 8px; }
  .place { border: 1px solid #000; padding: 4px 6px; }
  .place .caption { font-size: 0.85em; }`;

const placeBox = (caption: string, { name, address }: Place) =>
  block('place', [block('caption', caption), bold(name), block('sub', address)]);
/**
 * Differs from slipNote in setting the caption in bold.
 */
const note = (caption: string, text: string | null | undefined) => block('note', labelled(bold(caption), text));

export function transferChallanHtml(challan: TransferChallan, shop: SlipShop, lang: PrintLanguage): string {
  const label = labelsIn(TRANSFER_CHALLAN_TEXTS, lang);
  // Zero cartons and zero lost pairs are turned into null so that their rows drop out. The caption
  // 'short' serves twice: beside the count of lost pairs at the top, and before the receiver's
  // remark below the goods.
  const body = [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('title'), lang, challan.status === 'CANCELLED'),
    slipSides(
      slipKeyValueTable([
        [label('no'), challan.number],
        [label('date'), formatSlipDate(challan.date, lang)],
        [label('by'), challan.staffName],
      ]),
      slipKeyValueTable([
        [label('cartons'), challan.cartons || null],
        [label('carrier'), challan.carrier],
        [label('receivedOn'), challan.receivedOn && formatSlipDate(challan.receivedOn, lang)],
        [label('short'), challan.lossPairs ? `${challan.lossPairs} ${label('pairs')}` : null],
      ]),
    ),
    block('places', [placeBox(label('from'), challan.from), placeBox(label('to'), challan.to)]),
    groupsTableHtml(challan.groups, label, { pairs: challan.pairs, amount: challan.value }, [
      note(label('notes'), challan.notes),
      note(label('short'), challan.receiveNote),
      block('note', label('note')),
      slipSignatures(label('sent'), label('received')),
    ]),
  ];
  return slipDocument('A4', lang, `${label('title')} ${challan.number}`, body, STYLES);
}
