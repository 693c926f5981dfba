/*
 * Shows one wholesale party: a header with its actions, four balance tiles and a row of tabs. One
 * query, keyed by the id in the route, loads the party's overview. The tiles and the bills, rates
 * and statement tabs read from that object, while the receipts, cheques, orders and challans tabs
 * take just the party id and run their own queries. The chosen tab is held through
 * useAddressChoice and the open dialog in local state, so neither change touches the other.
 */
import type { PartyOverview } from '@mirvo/domain/api/wholesale/parties.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { useAddressChoice } from '#ui/address.ts';
import { joinParts } from '#ui/format.ts';
import { KeptTab } from '#ui/KeptTab.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { CreditLimitBar } from '../kit/CreditLimitBar.tsx';
import { ChequeEntryDialog } from '../money/ChequeEntryDialog.tsx';
import { PartyReceiptDialog } from '../money/PartyReceiptDialog.tsx';
import { PartyDuesTab } from './PartyDuesTab.tsx';
import { PartyFormDialog } from './PartyFormDialog.tsx';
import { PartyChallansTab, PartyChequesTab, PartyOrdersTab, PartyReceiptsTab } from './partyListTabs.tsx';
import { PartyRateListTab } from './PartyRateListTab.tsx';
import { PartyStatementTab } from './PartyStatementTab.tsx';

/**
 * Both headers, the one for a failed load and the one for a loaded party, go back here.
 */
const LIST = '/wholesale/parties';
/**
 * The order here is the order on the tab bar. Each name also ends a message key,
 * wholesale.party.tab.*, and is matched by a branch in Party, so a new name needs both; without
 * the branch the bar would offer a tab with nothing under it.
 */
const PARTY_TABS = ['bills', 'receipts', 'cheques', 'orders', 'challans', 'rates', 'statement'] as const;

/**
 * Loads the overview and hands it to Party, which is a component of its own so that its hooks run
 * with an overview already in hand. The error header uses a general title because the party's name
 * comes with the answer, and is unknown when the load fails.
 */
export function WholesalePartyPage() {
  const t = useT();
  const party = useQuery(wholesaleQueries.party(useRouteId()));
  return (
    <WholesaleFrame>
      <WholesaleLoaded query={party} errorHeader={<PageHeader title={t('wholesale.party.one')} back={LIST} />}>
        {(overview) => <Party overview={overview} />}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

/**
 * Lays out the loaded party. The create right covers taking a receipt and adding a cheque, and the
 * edit right covers the edit button in the header. A receipt needs something owed, so its button
 * is off when balances.UDHAAR is 0 or below; a cheque can be entered whatever the balance is.
 */
function Party({ overview }: { overview: PartyOverview }) {
  const t = useT();
  const { create, edit } = useWholesaleRights();
  // Bills is the tab used when none is chosen. Most tabs are mounted only while chosen, so local
  // state inside them is lost on a switch; the rates tab instead sits in KeptTab, which is told
  // whether to show it.
  const [tab, setTab] = useAddressChoice('tab', PARTY_TABS, 'bills');
  // One value for all three dialogs means two can't be open at once, and null means none. Each
  // dialog is mounted only while its name is set here, so it starts with fresh state at every
  // opening. The rates tab opens the same edit dialog as the header.
  const [dialog, setDialog] = useState<'receipt' | 'cheque' | 'edit' | null>(null);
  const close = () => setDialog(null);
  const { party, balances } = overview;
  return (
    <>
      <PageHeader
        back={LIST}
        title={party.name}
        subtitle={joinParts(party.city, party.phone, party.gstin)}
        actions={
          <>
            <CreateButton label={t('wholesale.bill.new')} to={path`/wholesale/invoices/new?party=${party.id}`} />
            {create && (
              <>
                <Button variant="outlined" disabled={balances.UDHAAR <= 0} onClick={() => setDialog('receipt')}>
                  {t('wholesale.receipt.take')}
                </Button>
                <Button variant="outlined" onClick={() => setDialog('cheque')}>
                  {t('wholesale.cheque.add')}
                </Button>
              </>
            )}
            {edit && (
              <Button startIcon={<EditOutlinedIcon />} onClick={() => setDialog('edit')}>
                {t('common.edit')}
              </Button>
            )}
          </>
        }
      />
      <PartyTiles overview={overview} />
      <TabBar
        value={tab}
        onChange={setTab}
        options={toOptions(PARTY_TABS, (name) => t(`wholesale.party.tab.${name}`))}
      />
      {tab === 'bills' && <PartyDuesTab overview={overview} />}
      {tab === 'receipts' && <PartyReceiptsTab customerId={party.id} />}
      {tab === 'cheques' && <PartyChequesTab customerId={party.id} />}
      {tab === 'orders' && <PartyOrdersTab customerId={party.id} />}
      {tab === 'challans' && <PartyChallansTab customerId={party.id} />}
      <KeptTab shown={tab === 'rates'}>
        <PartyRateListTab overview={overview} onEdit={() => setDialog('edit')} />
      </KeptTab>
      {tab === 'statement' && <PartyStatementTab overview={overview} />}

      {dialog === 'receipt' && <PartyReceiptDialog party={party} onClose={close} />}
      {dialog === 'cheque' && <ChequeEntryDialog party={party} onClose={close} />}
      {dialog === 'edit' && <PartyFormDialog party={party} onClose={close} />}
    </>
  );
}

/**
 * Four tiles drawn from the overview alone. The credit days are the overview's own figure, not
 * party.creditDays, which is the field the party form edits. The credit note line shows only above
 * 0, and a party with no agent gets a dash, no commission line and no click.
 */
function PartyTiles({ overview: { party, balances, ageing, creditDays, agent } }: { overview: PartyOverview }) {
  const t = useT();
  const navigate = useNavigate();
  // Either false or the line under the outstanding amount, and the tile's tone follows from it
  // too. With overdue at 0 it is false, so the tile keeps its default tone and has no second line;
  // with overdue above 0 and daysOverdue at 12 it joins the overdue amount to the message for 12
  // days, and the tile turns to the error tone.
  const late =
    ageing.overdue > 0 &&
    joinParts(
      `${t('wholesale.overdue')} ${formatRupees(ageing.overdue, 0)}`,
      t('wholesale.daysLate', { count: ageing.daysOverdue }),
    );
  return (
    <StatGrid>
      <StatCard
        label={t('wholesale.outstanding')}
        value={formatRupees(balances.UDHAAR, 0)}
        tone={late ? 'error' : 'default'}
        sub={late}
      />
      <StatCard
        label={t('wholesale.limitUsed')}
        value={<CreditLimitBar outstanding={balances.UDHAAR} limit={party.creditLimit} />}
        sub={t('wholesale.party.creditDaysN', { count: creditDays })}
      />
      <StatCard
        label={t('wholesale.advance')}
        value={formatRupees(balances.ADVANCE, 0)}
        sub={balances.CREDIT_NOTE > 0 && `${t('wholesale.creditNote')} ${formatRupees(balances.CREDIT_NOTE, 0)}`}
      />
      <StatCard
        label={t('wholesale.agent.one')}
        value={agent?.name ?? '—'}
        sub={agent && `${t('wholesale.agent.commission')} ${formatPercent(agent.commissionBp)}`}
        onClick={agent ? () => navigate(path`/wholesale/agents/${agent.id}`) : undefined}
      />
    </StatGrid>
  );
}
