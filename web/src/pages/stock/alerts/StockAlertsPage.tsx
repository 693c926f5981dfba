/*
 * Puts the three stock alerts behind tabs under one brand and category filter. The tab and the
 * filter are both held in the page's address, and the filter stays as it is when the tab changes.
 * Only the chosen tab is mounted, so only its list is fetched.
 */
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { DeadStockTab } from './DeadStockTab.tsx';
import { BrokenRunsTab, LowStockTab } from './SizeRunTabs.tsx';

/**
 * Each name is also the end of a message key, so a new tab needs its text under `stock.alerts`.
 */
const TABS = ['broken', 'low', 'dead'] as const;

export function StockAlertsPage() {
  const t = useT();
  const [tab, setTab] = useAddressChoice('tab', TABS, 'broken');
  const [filter, setFilter] = useAddressFilter({ brandId: '', categoryId: '' });
  // The alert queries all have keys that begin with 'stock', so this one prefix reaches them.
  useInvalidateOnSocketEvents({ 'stock.changed': [['stock']] });
  return (
    <>
      <PageHeader title={t('stock.alerts.title')} back="/stock" />
      <TabBar value={tab} onChange={setTab} options={toOptions(TABS, (name) => t(`stock.alerts.${name}`))} />
      <FilterBar>
        <BrandCategoryFilter value={filter} onChange={setFilter} />
      </FilterBar>
      {tab === 'broken' && <BrokenRunsTab filter={filter} />}
      {tab === 'low' && <LowStockTab filter={filter} />}
      {tab === 'dead' && <DeadStockTab filter={filter} />}
    </>
  );
}
