/*
 * Builds the challan, the sales order and the rack-wise pick list as whole HTML pages. Each
 * builder takes its labels in the print language, puts the head, the party and the tables
 * together, and hands them to `wrapPrintDocument` with the number of columns in its widest table.
 * That number decides how dense the page is and which way it turns, so it must follow any change
 * to the columns. The challan and the order share the size grid, while the pick list has a table
 * of its own.
 */
import type { ChallanView, OrderView, PickItem, PickList } from '@mirvo/domain/api/wholesale/documents.ts';
import { amountRows, fact, grandTotalRow, notice, sheetFoot, sheetHead, sheetSignatures } from '../bill/sheetKit.ts';
import { printAmount, printDate } from '../format.ts';
import { block, bold, html, labelled, type Content } from '../html.ts';
import { sizeCellLabel } from '../slip/groupsTable.ts';
import {
  articleCell,
  FIXED_COLUMNS,
  mainFact,
  partyBlock,
  sizeGridTable,
  transportBox,
  wrapPrintDocument,
  type WholesalePrintOptions,
} from './printKit.ts';
import { wholesalePrintLabels, type WholesaleLabels } from './printLabels.ts';

export function buildChallanHtml(view: ChallanView, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  const { number, date, kind, status, customer, transport, notes } = view.challan;
  const onApproval = kind === 'APPROVAL';
  // Ten sizes and the six fixed columns make 16, which on A4 gives narrow cells but still an
  // upright page. The foot and the signatures are given to the grid as its `under` content, not as
  // blocks after it.
  return wrapPrintDocument(options, number, view.sizeColumns.length + FIXED_COLUMNS, [
    sheetHead(options, {
      title: label(onApproval ? 'approvalChallan' : 'deliveryChallan'),
      subtitle: label('notInvoice'),
      cancelled: status === 'CANCELLED',
    }),
    partyBlock(label, customer, [mainFact(label('challanNo'), number), fact(label('date'), printDate(date))]),
    sizeGridTable(label, view, [
      sheetFoot(
        [
          transportBox(label, transport),
          block('notice', onApproval && label('approvalNote')),
          notice(label('note'), notes),
        ],
        amountRows([[label('totalPairs'), bold(view.totals.pairs)], grandTotalRow(label('value'), view.totals.value)]),
      ),
      sheetSignatures(options, label('receiverSign')),
    ]),
  ]);
}

/**
 * Shared by the sales order and the pick list, so it may read only fields that both kinds of order
 * have.
 */
const orderFacts = (label: WholesaleLabels, { number, date, expectedDate }: PickList['order']): Content => [
  mainFact(label('orderNo'), number),
  fact(label('date'), printDate(date)),
  fact(label('dispatchBy'), printDate(expectedDate)),
];

export function buildSalesOrderHtml(view: OrderView, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  const { order, totals, advance } = view;
  // An advance of zero is passed on as null, so that it is not printed as an amount.
  return wrapPrintDocument(options, order.number, view.sizeColumns.length + FIXED_COLUMNS, [
    sheetHead(options, {
      title: label('salesOrder'),
      subtitle: label('notInvoice'),
      cancelled: order.status === 'CANCELLED',
    }),
    partyBlock(label, order.customer, orderFacts(label, order)),
    sizeGridTable(label, view, [
      sheetFoot(
        notice(label('note'), order.notes),
        amountRows([
          [label('totalPairs'), bold(totals.pairs)],
          [label('advance'), printAmount(advance.taken || null)],
          grandTotalRow(label('value'), totals.value),
        ]),
      ),
      sheetSignatures(options),
    ]),
  ]);
}

/** Each row names its own sizes, in as many cells as the longest row needs. */
function rackTable(label: WholesaleLabels, items: readonly PickItem[], width: number): Content {
  // The ordered quantity stands in bold with the stock in brackets after it, as the line above the
  // racks explains. An item with fewer sizes than the table has cells gives undefined here, and
  // its cell stays empty.
  const sizeCell = (entry: PickItem['sizes'][number] | undefined) =>
    entry && [block('small', sizeCellLabel(entry.size)), bold(entry.qty), html` <small>(${entry.available})</small>`];
  // `width` must be no less than the item's number of sizes, or the sizes beyond it would be
  // missing. An item of 3 sizes in a table of width 5 gets two empty cells, which keeps the pairs
  // and the tick box in their columns.
  const row = (item: PickItem) =>
    html`<tr>
      <td class="article">${articleCell(item, item.name)}</td>
      ${Array.from({ length: width }, (_, index) => html`<td class="size">${sizeCell(item.sizes[index])}</td>`)}
      <td class="r b">${item.pairs}</td>
      <td class="c"><span class="tick"></span></td>
    </tr>`;
  // The size heading spans all the size cells, since a column has no single size of its own.
  return html`<table class="grid">
    <thead>
      <tr>
        <th>${label('article')} / ${label('colour')}</th>
        <th class="c" colspan="${width}">${label('size')}</th>
        <th class="r">${label('pairs')}</th>
        <th class="c">${label('picked')}</th>
      </tr>
    </thead>
    <tbody>
      ${items.map(row)}
    </tbody>
  </table>`;
}

export function buildPickListHtml({ order, pairs, racks }: PickList, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  // All racks share the widest item's count, so their columns agree: items with 4 and 7 sizes give
  // 7. The 1 keeps the column span valid when there are no items, where the maximum of nothing
  // would be -Infinity.
  const width = Math.max(1, ...racks.flatMap((rack) => rack.items.map((item) => item.sizes.length)));
  // The 3 stands for the article, the pairs and the tick box. With 9 sizes that makes 12 columns,
  // which still fits A4 at full size but turns A5 to landscape.
  return wrapPrintDocument(options, `${order.number} ${label('pickList')}`, width + 3, [
    sheetHead(options, { title: label('pickList') }),
    partyBlock(label, order.customer, [orderFacts(label, order), fact(label('totalPairs'), pairs)]),
    block('small', labelled(label('size'), [bold(label('ordered')), ` (${label('inStock')})`])),
    racks.map((rack) => [
      block('heading', `${label('rack')}: ${rack.rack || label('noRack')} · ${rack.pairs} ${label('pairs')}`),
      rackTable(label, rack.items, width),
    ]),
    notice(label('note'), order.notes),
  ]);
}
