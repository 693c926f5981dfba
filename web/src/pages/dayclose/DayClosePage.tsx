/*
 * Switches between closing a day and browsing earlier closings, with the chosen tab kept in the
 * address so that a link can open either one.
 */
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { CloseDayPanel } from './CloseDayPanel.tsx';
import { DayCloseHistory } from './DayCloseHistory.tsx';

export function DayClosePage() {
  const t = useT();
  const { isOwner, special } = useCurrentStaffRights();
  // Changing tabs replaces the whole query string, so a date in it is dropped, and replaces the
  // history entry, so Back does not step through tabs.
  const [address, setAddress] = useSearchParams();
  const seesHistory = isOwner || special('seeTotals');
  // The right is tested before the address: without it, tab=history still shows the closing panel,
  // as does an unknown tab name.
  const tab = seesHistory && address.get('tab') === 'history' ? 'history' : 'close';
  return (
    <>
      <PageHeader title={t('dayclose.title')} subtitle={t('dayclose.sub')} />
      {seesHistory && (
        <TabBar
          value={tab}
          onChange={(chosen) => setAddress(chosen === 'history' ? { tab: chosen } : {}, { replace: true })}
          options={[
            { value: 'close', label: t('dayclose.tabClose') },
            { value: 'history', label: t('dayclose.tabHistory') },
          ]}
        />
      )}
      {tab === 'history' ? <DayCloseHistory /> : <CloseDayPanel />}
    </>
  );
}
