/*
 * Lays out the incentives page: a header, a tab bar and the content of the chosen tab. The `staff`
 * right decides whether one sees two tabs or all five. The month is held here and shared by the
 * statement, the leaderboard and the targets, so it stays the same when the tab changes. Socket
 * events mark the incentive queries stale for whichever tab is open.
 */
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useToday } from '#platform/today.ts';
import { useAddressChoice } from '#ui/address.ts';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { INCENTIVE_QUERIES } from './api.ts';
import { IncentiveLeaderboardTab } from './IncentiveLeaderboardTab.tsx';
import { IncentivePayoutsTab } from './payouts/IncentivePayoutsTab.tsx';
import { IncentiveRulesTab } from './rules/IncentiveRulesTab.tsx';
import { IncentiveStatementTab } from './statement/IncentiveStatementTab.tsx';
import { IncentiveTargetsTab } from './targets/IncentiveTargetsTab.tsx';

/**
 * The tabs open to those without the `staff` right.
 */
const OWN_TABS = ['statement', 'board'] as const;
const ALL_TABS = [...OWN_TABS, 'rules', 'targets', 'payouts'] as const;

export function IncentivesPage() {
  const t = useT();
  const seesStaff = useCurrentStaffRights().can('staff');
  const tabs: readonly (typeof ALL_TABS)[number][] = seesStaff ? ALL_TABS : OWN_TABS;
  const [tab, setTab] = useAddressChoice('tab', tabs, 'statement');
  // Cuts the day off the date: 2025-03-14 becomes 2025-03.
  const thisMonth = useToday().slice(0, 7);
  const [chosen, setMonth] = useState<string>();
  // Until a month is chosen it follows today's date. Taking `thisMonth` as the initial state would
  // freeze it at the first render.
  const month = chosen ?? thisMonth;
  // Invoices and credit notes count as well as incentive changes, since the figures shown here
  // rest on sales.
  useInvalidateOnSocketEvents({
    'incentive.changed': INCENTIVE_QUERIES,
    'invoice.created': INCENTIVE_QUERIES,
    'invoice.cancelled': INCENTIVE_QUERIES,
    'creditNote.created': INCENTIVE_QUERIES,
    'creditNote.cancelled': INCENTIVE_QUERIES,
  });

  return (
    <>
      <PageHeader
        title={t('incentives.title')}
        subtitle={t(seesStaff ? 'incentives.subtitle' : 'incentives.subtitleMine')}
      />
      <TabBar
        allowScrollButtonsMobile
        value={tab}
        onChange={setTab}
        options={toOptions(tabs, (key) => t(`incentives.tab.${key}`))}
      />
      {tab === 'statement' && <IncentiveStatementTab month={month} onMonth={setMonth} />}
      {tab === 'board' && <IncentiveLeaderboardTab month={month} onMonth={setMonth} />}
      {tab === 'rules' && <IncentiveRulesTab />}
      {tab === 'targets' && <IncentiveTargetsTab month={month} onMonth={setMonth} />}
      {tab === 'payouts' && <IncentivePayoutsTab />}
    </>
  );
}
