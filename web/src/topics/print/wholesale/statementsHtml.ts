/*
 * Builds the account statements of a wholesale party and of an agent. Both run through one ledger
 * table, which sets the entries between an opening and a closing balance and adds the date and
 * balance columns around those of the caller. The balances come with the data and are not worked
 * out again here. The party's statement goes on with the age of its dues and its open bills, the
 * agent's with what each of the parties owes.
 */
import type { AgentLedgerEntry, AgentStatement } from '@mirvo/domain/api/wholesale/money.ts';
import type { OpenBill, PartyStatement, PartyStatementEntry, Period } from '@mirvo/domain/api/wholesale/parties.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { AGEING_BUCKETS, OPENING_BILL } from '@mirvo/domain/wholesale.ts';
import { fact, sheetHead, sheetSignatures } from '../bill/sheetKit.ts';
import { joinTexts, printAmount, printDate, printPercent, printRupees } from '../format.ts';
import { block, html, labelled, type Content } from '../html.ts';
import { findLabel, translated } from '../labels.ts';
import { gridTable, type Column } from '../table.ts';
import { mainFact, metaRow, partyBlock, tiles, wrapPrintDocument, type WholesalePrintOptions } from './printKit.ts';
import {
  AGENT_ENTRY_LABELS,
  STATEMENT_KIND_LABELS,
  wholesalePrintLabels,
  type WholesaleLabels,
} from './printLabels.ts';

/**
 * Needs only `from` and `to`, so a whole statement can be passed in.
 */
const periodFact = (label: WholesaleLabels, { from, to }: Period) =>
  fact(label('period'), `${printDate(from)} – ${printDate(to)}`);

const dateCells = <Row>(head: string, read: (row: Row) => string): Column<Row> => ({
  head,
  className: 'whole',
  // The reader picks the field, so one helper serves both the date of a bill and its due date.
  cell: (row) => printDate(read(row)),
});

/** Blank where there is nothing. */
const amountCells = <Row>(head: string, read: (row: Row) => number, total?: number): Column<Row> => ({
  head,
  className: 'r',
  // A zero in a row is blank, but a total of 0 is still printed, because only undefined means that
  // the column has no total.
  cell: (row) => printAmount(read(row) || null),
  total: total === undefined ? undefined : printAmount(total),
});

/** An account's entries between its opening and its closing balance. */
function ledgerTable<Row extends { date: string; balance: number }>(
  label: WholesaleLabels,
  { opening, closing, rows }: { opening: number; closing: number; rows: Row[] },
  columns: Column<Row>[],
): Content {
  // Each row brings its own running balance, so the rows must arrive in the order in which those
  // balances were made. They are not sorted here.
  return gridTable<Row>({
    rows,
    openingRow: [label('openingRow'), printAmount(opening)],
    totalLabel: label('closing'),
    columns: [
      dateCells(label('date'), (row) => row.date),
      ...columns,
      {
        head: label('balance'),
        className: 'r b',
        // The foot of this column is the closing balance and not a sum, since adding up running
        // balances would mean nothing.
        cell: (row) => printAmount(row.balance),
        total: printAmount(closing),
      },
    ],
  });
}

/**
 * The heading and the table come as one, so neither is printed when no bill is open. A bill
 * carried over from before shows a word in place of its number, and one that is not late has a
 * blank for the days.
 */
function openBillsTable(label: WholesaleLabels, bills: OpenBill[]): Content {
  return (
    bills.length > 0 && [
      block('heading', label('openBills')),
      gridTable<OpenBill>({
        rows: bills,
        columns: [
          { head: label('billNoShort'), cell: (bill) => (bill.opening ? label('opening') : bill.number) },
          dateCells(label('date'), (bill) => bill.date),
          dateCells(label('dueOn'), (bill) => bill.dueDate),
          { head: label('daysLate'), className: 'r', cell: (bill) => bill.daysOverdue || null },
          { head: label('outstanding'), className: 'r b', cell: (bill) => printAmount(bill.outstanding) },
        ],
      }),
    ]
  );
}

export function buildPartyStatementHtml(statement: PartyStatement, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  const { party, totals, ageing, closing } = statement;
  // `overdue` gets a tile after the age buckets but is no part of the sum below, which runs over
  // `AGEING_BUCKETS` alone.
  const dues = [...AGEING_BUCKETS, 'overdue' as const].map((bucket): [string, number] => [
    label(bucket),
    ageing[bucket],
  ]);
  // Such as the charge for a cheque that bounced. Not every server names it.
  const onNoBill = Math.max(0, closing) - sumOf(AGEING_BUCKETS, (bucket) => ageing[bucket]);
  // With 5000 closing and 4200 in the buckets, 800 is owed on no bill and becomes other dues. With
  // 3000 closing the difference is -1200, shown as 1200 kept. A closing balance below zero counts
  // as 0, so -500 with empty buckets adds no tile.
  if (onNoBill !== 0) dues.push([label(onNoBill < 0 ? 'kept' : 'otherDues'), Math.abs(onNoBill)]);
  // A kind that has no label is named like `OTHER`. The note is printed only when the kind itself
  // is `OTHER`, so an unknown kind appears without it.
  const particulars = ({ kind, note }: PartyStatementEntry) => [
    findLabel(STATEMENT_KIND_LABELS, kind, options.lang) ?? translated(STATEMENT_KIND_LABELS.OTHER, options.lang),
    kind === 'OTHER' && note && html` <small class="grey">${note}</small>`,
  ];
  // Six is the number of ledger columns: the date, three from the list below plus the credit, and
  // the balance. A closing balance below zero is printed without its sign, and the caption tells
  // that the money is kept, not owed. The mark for an opening bill is hidden in the reference
  // column, as it is no number to look up.
  return wrapPrintDocument(options, `${label('statement')} ${party.name}`, 6, [
    sheetHead(options, { title: label('statement') }),
    partyBlock(label, party, [
      periodFact(label, statement),
      fact(label('creditLimit'), printRupees(party.creditLimit)),
      fact(label('creditDays'), party.creditDays),
      mainFact(label(closing < 0 ? 'kept' : 'outstanding'), printRupees(Math.abs(closing))),
    ]),
    ledgerTable<PartyStatementEntry>(label, statement, [
      { head: label('particulars'), cell: particulars },
      { head: label('refNo'), className: 'whole', cell: ({ refNo }) => refNo !== OPENING_BILL && refNo },
      amountCells(label('debit'), (row) => row.debit, totals.debit),
      amountCells(label('credit'), (row) => row.credit, totals.credit),
    ]),
    block('heading', label('ageing')),
    tiles(dues),
    openBillsTable(label, statement.openBills),
    sheetSignatures(options, label('party')),
  ]);
}

/**
 * The agent's balance is printed with its sign, unlike the party's, where the caption changes
 * instead.
 */
export function buildAgentStatementHtml(statement: AgentStatement, options: WholesalePrintOptions): string {
  const label = wholesalePrintLabels(options.lang);
  const { agent, totals, parties } = statement;
  const facts = [
    periodFact(label, statement),
    fact(label('commission'), printPercent(agent.commissionBp)),
    mainFact(label('balance'), printRupees(statement.closing)),
  ];
  // The seven ledger columns are the most that A5 takes at full width; an eighth would narrow the
  // cells. An entry type without a label is printed as its raw code. Commission does not go
  // through `amountCells`, so a zero there is not turned into a blank.
  return wrapPrintDocument(options, `${label('agentStatement')} ${agent.name}`, 7, [
    sheetHead(options, { title: label('agentStatement') }),
    metaRow(label('agent'), agent.name, [agent.city, labelled(label('mobile'), agent.phone)], facts),
    tiles([
      [label('sales'), totals.sales],
      [label('collected'), totals.collected],
      [label('earned'), totals.earned],
      [label('paidOut'), totals.paid],
    ]),
    ledgerTable<AgentLedgerEntry>(label, statement, [
      { head: label('particulars'), cell: ({ type }) => findLabel(AGENT_ENTRY_LABELS, type, options.lang) ?? type },
      { head: label('refNo'), className: 'whole', cell: (row) => row.refNo },
      { head: label('party'), cell: (row) => row.party },
      amountCells(label('taxableValue'), (row) => row.taxable),
      { head: label('commission'), className: 'r', cell: (row) => printAmount(row.amount) },
    ]),
    parties.length > 0 && [
      block('heading', `${label('party')} — ${label('outstanding')}`),
      gridTable<AgentStatement['parties'][number]>({
        rows: parties,
        totalLabel: label('total'),
        columns: [
          { head: label('party'), cell: (party) => joinTexts(', ', party.name, party.city) },
          amountCells(label('outstanding'), (party) => party.outstanding, statement.outstanding),
          amountCells(label('overdue'), (party) => party.overdue),
        ],
      }),
    ],
    sheetSignatures(options, label('agent')),
  ]);
}
