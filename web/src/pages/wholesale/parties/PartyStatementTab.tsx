/*
 * Shows a party's statement for a chosen period, prints it, and sends a WhatsApp message about the
 * dues. The period starts as this year and is part of the query, so changing it loads another
 * statement. That one result feeds the cards, the table and the printout, while the message takes
 * its amounts from the party overview. Printing and sending wait until a statement has loaded.
 */
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { PartyOverview, PartyStatement, PartyStatementEntry } from '@mirvo/domain/api/wholesale/parties.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { OPENING_BILL } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { dateColumn, paiseColumn } from '../kit/columns.tsx';
import { noteSentence } from '../kit/text.tsx';
import { useWholesaleWhatsAppSender } from '../kit/useWholesaleWhatsAppSender.ts';
import { thisYear, WholesaleDateRange } from '../kit/WholesaleDateRange.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { printPartyStatement } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';

/** Tells what is owed today, whatever period is on the screen. */
function duesMessage({ party, balances, ageing }: PartyOverview, { shop }: PartyStatement): MessageSendRequest {
  // The statement gives only the shop's name here. The amount is the udhaar balance and not the
  // closing figure on the screen, which may belong to a past period. With nothing overdue, that
  // parameter is an empty string instead of a zero amount.
  return {
    template: 'PARTY_STATEMENT',
    customerId: party.id,
    refType: 'customer',
    refId: party.id,
    params: {
      name: party.name,
      shop: shop.name,
      amount: formatRupees(balances.UDHAAR),
      overdue: ageing.overdue > 0 ? formatRupees(ageing.overdue) : '',
      asOn: formatDate(todayIst()),
    },
  };
}

/**
 * For the printout: puts the readable sentence in place of each row's note, in copies, as the
 * query's cached data must not be changed. An empty sentence becomes null. The table on the screen
 * takes the original rows and makes the sentences itself.
 */
const withSentences = (statement: PartyStatement): PartyStatement => ({
  ...statement,
  rows: statement.rows.map((row) => ({ ...row, note: noteSentence(row) || null })),
});

export function PartyStatementTab({ overview }: { overview: PartyOverview }) {
  const [period, setPeriod] = useDateRange(thisYear);
  const query = useQuery(wholesaleQueries.statement(overview.party.id, period));
  const { send, dialog } = useWholesaleWhatsAppSender();
  // Undefined until the first load succeeds.
  const { data } = query;
  // The print button gets no handler without data, and the message button is disabled and checks
  // again in its click. The sender's dialog must be rendered here, or nothing it asks could be
  // seen.
  return (
    <>
      <FilterBar>
        <WholesaleDateRange value={period} onChange={setPeriod} />
        <Box sx={{ display: 'flex', gap: 1, ml: { md: 'auto' } }}>
          <WholesalePrintButton onPrint={data && ((paper) => printPartyStatement(withSentences(data), paper))} />
          <WhatsAppButton disabled={!data} onClick={() => data && send(duesMessage(overview, data))} />
        </Box>
      </FilterBar>
      <WholesaleLoaded query={query}>{(statement) => <Statement {...statement} />}</WholesaleLoaded>
      {dialog}
    </>
  );
}

/**
 * Gives the OTHER label as the fallback for a kind that has no label of its own.
 */
const kindOf = ({ kind }: PartyStatementEntry) =>
  translateCodeOrUnknown('wholesale.stmt.kind', kind, 'wholesale.stmt.kind.OTHER');

/**
 * The reference of an opening balance is a fixed marker, not a bill number, so it is left out;
 * another entry shows its own after a dot.
 */
const particulars = (row: PartyStatementEntry) => (
  <>
    <b>{kindOf(row)}</b>
    <TwoLines main={row.refNo && row.refNo !== OPENING_BILL && ` · ${row.refNo}`} sub={noteSentence(row)} />
  </>
);

/**
 * Opening, closing and totals come with the statement and are not added up from the rows. A
 * closing balance above zero is owed by the party and shows in the error tone; zero or a credit
 * keeps the default.
 */
function Statement({ opening, closing, totals, rows }: PartyStatement) {
  const t = useT();
  return (
    <>
      <StatGrid>
        <StatCard label={t('wholesale.stmt.opening')} value={formatRupees(opening, 0)} />
        <StatCard label={t('wholesale.col.billed')} value={formatRupees(totals.billed, 0)} />
        <StatCard label={t('wholesale.col.received')} value={formatRupees(totals.received, 0)} tone="success" />
        <StatCard
          label={t('wholesale.stmt.closing')}
          value={formatRupees(closing, 0)}
          tone={closing > 0 ? 'error' : 'default'}
        />
      </StatGrid>
      <WholesaleTable<PartyStatementEntry>
        rows={rows}
        empty={t('wholesale.stmt.none')}
        columns={[
          { label: t('wholesale.stmt.particulars'), text: kindOf, node: particulars },
          paiseColumn(t('wholesale.stmt.balance'), (row) => row.balance, { bold: true }),
          dateColumn(t('common.date'), (row) => row.date),
          paiseColumn(t('wholesale.stmt.debit'), (row) => row.debit, { blank: true }),
          {
            ...paiseColumn<PartyStatementEntry>(t('wholesale.stmt.credit'), (row) => row.credit, { blank: true }),
            // Stands after the spread so that it replaces the column's own node. A credit of zero
            // gives false, which React renders as nothing.
            node: (row) => row.credit !== 0 && <MoneyText value={row.credit} color="success.main" />,
          },
        ]}
      />
    </>
  );
}
