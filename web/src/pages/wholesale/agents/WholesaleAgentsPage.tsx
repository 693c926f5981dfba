/*
 * Lists the wholesale agents with their commission figures and the dues of their parties, and lets
 * a new agent be added. One query supplies the rows, a row leads to that agent's statement page,
 * and a local flag opens AgentDialog without an agent, which makes it create one.
 */
import type { AgentRow } from '@mirvo/domain/api/wholesale/money.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, overdueColumn, rupeesColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { AgentDialog } from './AgentDialog.tsx';

export function WholesaleAgentsPage() {
  const t = useT();
  // Called without a filter, so it shares its cache entry with the agent query that the edit and
  // payout dialogs read again.
  const agents = useQuery(wholesaleQueries.agents());
  // The dialog is mounted only while this is true, so it opens blank each time.
  const [adding, setAdding] = useState(false);
  // Used in two places, the page header and the empty table, so both open the same dialog.
  const addButton = <CreateButton label={t('wholesale.agent.add')} onClick={() => setAdding(true)} />;
  // Draws the name cell only; the column also gives the bare name as its `text`. The chip appears
  // for inactive agents alone, and an active one gets `false` as the main line.
  const agentName = ({ name, active, city, phone, commissionBp }: AgentRow) => (
    <>
      {name}{' '}
      <TwoLines
        main={!active && <ToneChip label={t('wholesale.agent.inactive')} />}
        sub={joinParts(city, phone, formatPercent(commissionBp))}
      />
    </>
  );

  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.agent.title')} actions={addButton} />
      <WholesaleLoaded query={agents}>
        {(rows) => (
          <WholesaleTable<AgentRow>
            rows={rows}
            rowLink={(agent) => path`/wholesale/agents/${agent.id}`}
            empty={
              <EmptyState title={t('wholesale.agent.none')} sub={t('wholesale.agent.noneSub')} action={addButton} />
            }
            columns={[
              { label: t('wholesale.agent.one'), text: (agent) => agent.name, node: agentName },
              rupeesColumn(t('wholesale.agent.balance'), (agent) => agent.commission.balance, {
                bold: true,
                // Marks agents who are still owed commission; a balance of exactly 0 raises no
                // alarm.
                alarm: (agent) => agent.commission.balance > 0,
                total: true,
              }),
              rupeesColumn(t('wholesale.agent.earned'), (agent) => agent.commission.earned, { total: true }),
              rupeesColumn(t('wholesale.agent.paid'), (agent) => agent.commission.paid, { total: true }),
              countColumn(t('wholesale.nav.parties'), (agent) => agent.parties),
              rupeesColumn(t('wholesale.agent.partyDues'), (agent) => agent.outstanding, { total: true }),
              overdueColumn(),
            ]}
          />
        )}
      </WholesaleLoaded>
      {adding && <AgentDialog onClose={() => setAdding(false)} />}
    </WholesaleFrame>
  );
}
