/*
 * Puts one date range above four reports and renders the report of the chosen tab. The range is
 * held here, so it stays when the tab changes, while the other reports are not mounted and run no
 * query.
 */
import { monthStartIst, todayIst } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { useAddressChoice } from '#ui/address.ts';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { ExchangeDateRange } from '../ExchangeDateRange.tsx';
import { ArticlesReturnReport } from './ArticlesReturnReport.tsx';
import { CreditSettlementReport } from './CreditSettlementReport.tsx';
import { ReturnRegisterReport } from './ReturnRegisterReport.tsx';
import { SalesmanReturnReport } from './SalesmanReturnReport.tsx';

/**
 * Each name serves as the tab's value in the address, as the end of its message key and in the
 * conditions below, so a rename has to reach all of them.
 */
const TABS = ['articles', 'register', 'salesmen', 'settlement'] as const;

export function ExchangeReportsPage() {
  const t = useT();
  const [tab, setTab] = useAddressChoice('tab', TABS, 'articles');
  // Starts with the current month up to today, by Indian time.
  const [range, setRange] = useDateRange(() => ({ from: monthStartIst(), to: todayIst() }));
  return (
    <>
      <PageHeader title={t('exchange.rep.title')} back="/exchange" />
      <SectionCard dense>
        <ExchangeDateRange value={range} onChange={setRange} />
      </SectionCard>
      <TabBar value={tab} onChange={setTab} options={toOptions(TABS, (name) => t(`exchange.rep.tab.${name}`))} />
      {tab === 'articles' && <ArticlesReturnReport {...range} />}
      {tab === 'register' && <ReturnRegisterReport {...range} />}
      {tab === 'salesmen' && <SalesmanReturnReport {...range} />}
      {tab === 'settlement' && <CreditSettlementReport {...range} />}
    </>
  );
}
