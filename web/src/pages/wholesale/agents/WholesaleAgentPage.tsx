/*
 * Shows one agent's statement for a chosen period: totals, ledger entries and the dues of the
 * agent's parties. The page component owns the period and the query, and passes the loaded
 * statement to a header with the actions and to the account below it. The header judges whether a
 * payout is possible from the statement itself, and opens the payout and edit dialogs.
 */
import type { AgentLedgerEntry, AgentStatement } from '@mirvo/domain/api/wholesale/money.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, dateColumn, overdueColumn, paiseColumn, partyColumn, rupeesColumn } from '../kit/columns.tsx';
import { Heading } from '../kit/text.tsx';
import { thisYear, WholesaleDateRange } from '../kit/WholesaleDateRange.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { printAgentStatement } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';
import { AgentDialog } from './AgentDialog.tsx';
import { AgentPayoutDialog } from './AgentPayoutDialog.tsx';

/**
 * Both headers, the one shown on an error and the normal one, lead back here.
 */
const LIST = '/wholesale/agents';

export function WholesaleAgentPage() {
  const t = useT();
  const id = useRouteId();
  const [period, setPeriod] = useDateRange(thisYear);
  // The period is part of the query key, so a new period is a new query. keepPreviousData leaves
  // the old statement on screen until the new one arrives, which also keeps the date filter
  // mounted, as it is rendered inside the loaded content.
  const query = useQuery({ ...wholesaleQueries.agentStatement(id, period), placeholderData: keepPreviousData });
  return (
    <WholesaleFrame>
      <WholesaleLoaded query={query} errorHeader={<PageHeader title={t('wholesale.agent.one')} back={LIST} />}>
        {(statement) => (
          <>
            <AgentHeader statement={statement} />
            <FilterBar>
              <WholesaleDateRange value={period} onChange={setPeriod} />
            </FilterBar>
            <AgentAccount {...statement} />
          </>
        )}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

function AgentHeader({ statement }: { statement: AgentStatement }) {
  const t = useT();
  const { create, edit } = useWholesaleRights();
  // Undefined until the shop has loaded; until then the print button gets no print handler,
  // because a statement is printed together with the shop's data.
  const shop = useCurrentShop().data;
  // One value for both dialogs, so they cannot be open together. A dialog is mounted only while
  // its name is set, so each opening starts with a new form.
  const [dialog, setDialog] = useState<'pay' | 'edit' | null>(null);
  // The end date comes from the statement and not from the date filter: while another period
  // loads, the earlier statement is still shown, and `closing` must be judged by the date it
  // belongs to. A closing of 0 or less leaves the payout button disabled, as does a period that
  // ended before today.
  const { agent, closing, to } = statement;
  const rate = `${t('wholesale.agent.commission')} ${formatPercent(agent.commissionBp)}`;
  // The closing balance of an earlier period is not what is to be paid now.
  const payable = closing > 0 && to >= todayIst();
  return (
    <>
      <PageHeader
        back={LIST}
        title={agent.name}
        subtitle={joinParts(agent.city, agent.phone, rate)}
        actions={
          <>
            {create && (
              <Button variant="contained" disabled={!payable} onClick={() => setDialog('pay')}>
                {t('wholesale.agent.payout')}
              </Button>
            )}
            <WholesalePrintButton onPrint={shop && ((paper) => printAgentStatement(statement, shop, paper))} />
            {edit && (
              <Button startIcon={<EditOutlinedIcon />} onClick={() => setDialog('edit')}>
                {t('common.edit')}
              </Button>
            )}
          </>
        }
      />
      {dialog === 'pay' && <AgentPayoutDialog agent={agent} balance={closing} onClose={() => setDialog(null)} />}
      {dialog === 'edit' && <AgentDialog agent={agent} onClose={() => setDialog(null)} />}
    </>
  );
}

/**
 * Needs no hook, so it stands outside the component and is the same function on every render.
 */
const particulars = ({ type, refNo }: AgentLedgerEntry) =>
  joinParts(translateCodeOrUnknown('wholesale.agent.type', type, 'wholesale.stmt.kind.OTHER'), refNo);

/**
 * The tiles and the party dues heading pass 0 as the second argument of formatRupees, unlike the
 * payout dialog, which uses the default for exact amounts. A closing balance above 0 is still owed
 * to the agent and gets the error tone; 0 or a negative one stays plain.
 */
function AgentAccount({ totals, closing, rows, parties, outstanding }: AgentStatement) {
  const t = useT();
  return (
    <>
      <StatGrid>
        <StatCard
          label={t('wholesale.agent.sales')}
          value={formatRupees(totals.sales, 0)}
          sub={`${t('wholesale.agent.collected')} ${formatRupees(totals.collected, 0)}`}
        />
        <StatCard label={t('wholesale.agent.earned')} value={formatRupees(totals.earned, 0)} />
        <StatCard label={t('wholesale.agent.paid')} value={formatRupees(totals.paid, 0)} tone="success" />
        <StatCard
          label={t('wholesale.agent.balance')}
          value={formatRupees(closing, 0)}
          tone={closing > 0 ? 'error' : 'default'}
        />
      </StatGrid>

      <Heading>{t('wholesale.agent.statement')}</Heading>
      <WholesaleTable<AgentLedgerEntry>
        rows={rows}
        empty={t('wholesale.stmt.none')}
        columns={[
          { label: t('wholesale.stmt.particulars'), text: particulars },
          {
            ...paiseColumn<AgentLedgerEntry>(t('wholesale.agent.commission'), (row) => row.amount),
            // Must come after the spread: it replaces only how the cell is drawn, while the label
            // and the rest of paiseColumn stay. A negative amount turns green, and 0 or more keeps
            // the default colour.
            node: ({ amount }) => <MoneyText value={amount} bold color={amount < 0 ? 'success.main' : undefined} />,
          },
          dateColumn(t('common.date'), (row) => row.date),
          { label: t('wholesale.party.one'), text: (row) => row.party },
          paiseColumn(t('wholesale.bill.taxable'), (row) => row.taxable, { blank: true }),
          paiseColumn(t('wholesale.stmt.balance'), (row) => row.balance),
        ]}
      />

      <Heading>{joinParts(t('wholesale.agent.partyDues'), formatRupees(outstanding, 0))}</Heading>
      <WholesaleTable<AgentStatement['parties'][number]>
        rows={parties}
        empty={t('wholesale.agent.noParties')}
        rowLink={(party) => path`/wholesale/parties/${party.id}`}
        columns={[
          partyColumn((party) => party),
          rupeesColumn(t('wholesale.outstanding'), (party) => party.outstanding, { bold: true }),
          overdueColumn(false),
          countColumn(t('wholesale.col.daysLate'), (party) => party.daysOverdue, { blank: true }),
        ]}
      />
    </>
  );
}
