import type { PurchaseListQuery } from '@mirvo/domain/api/purchases.ts';
import { PAID_STATUSES, type PaidStatus } from '@mirvo/domain/purchasing.ts';
import Chip from '@mui/material/Chip';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { PeriodFilter } from '#ui/PeriodFilter.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StartButton } from '../documents/links.tsx';
import { PurchasingTabs } from '../documents/PurchasingTabs.tsx';
import { SupplierFilter } from '../entry/fields.tsx';
import { purchaseListQuery, PURCHASES_PAGE_SIZE } from './api.ts';
import { PurchasesTable } from './PurchasesTable.tsx';

interface Filter {
  q: string;
  supplierId: string;
  show: PaidStatus | 'CONSIGNMENT' | 'CANCELLED' | '';
  from: string;
  to: string;
  articleId: string;
  articleName: string;
  page: number;
}

const ALL_PURCHASES: Filter = {
  q: '',
  supplierId: '',
  show: '',
  from: '',
  to: '',
  articleId: '',
  articleName: '',
  page: 1,
};
const SHOWS = [...PAID_STATUSES, 'CONSIGNMENT', 'CANCELLED'] as const;
const LISTS = [['purchases', 'list']];

function paramsOf({ q, supplierId, show, from, to, articleId, page }: Filter): Partial<PurchaseListQuery> {
  return {
    q: q || undefined,
    supplierId: supplierId || undefined,
    from: from || undefined,
    to: to || undefined,
    articleId: articleId || undefined,
    paid: PAID_STATUSES.find((paid) => paid === show),
    consignment: show === 'CONSIGNMENT' ? '1' : undefined,
    status: show === 'CANCELLED' ? show : show ? 'ACTIVE' : undefined,
    page,
    limit: PURCHASES_PAGE_SIZE,
  };
}

export function PurchasesListPage() {
  const t = useT();
  const [filter, set] = useAddressFilter(ALL_PURCHASES, { show: SHOWS });
  const list = useQuery({ ...purchaseListQuery(paramsOf(filter)), placeholderData: keepPreviousData });
  useInvalidateOnSocketEvents({ 'purchase.created': LISTS, 'purchase.cancelled': LISTS, 'purchase.returned': LISTS });
  const newPurchase = (
    <StartButton adds to="/purchases/new">
      {t('purchases.new')}
    </StartButton>
  );

  return (
    <>
      <PageHeader
        title={t('purchases.title')}
        actions={
          <>
            {newPurchase}
            <StartButton variant="outlined" to="/purchases/returns/new">
              {t('purchases.returns.new')}
            </StartButton>
          </>
        }
      />
      <PurchasingTabs current="/purchases" />
      <Filters filter={filter} onChange={set} />
      <Loaded query={list}>
        {({ rows, total }) => (
          <>
            <PurchasesTable
              rows={rows}
              empty={
                <EmptyState
                  title={t('purchases.empty')}
                  action={!filter.q && !filter.show && !filter.articleId && newPurchase}
                />
              }
            />
            <Pager page={filter.page} total={total} pageSize={PURCHASES_PAGE_SIZE} onChange={(page) => set({ page })} />
          </>
        )}
      </Loaded>
    </>
  );
}

function Filters({ filter, onChange }: { filter: Filter; onChange: (patch: Partial<Filter>) => void }) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const shows = withEmpty<Filter['show']>(t('common.all'), [
    ...toOptions(special('seeCost') ? PAID_STATUSES : [], (status) => t(`purchases.status.${status}`)),
    { value: 'CONSIGNMENT', label: t('purchases.consignment.tag') },
    { value: 'CANCELLED', label: t('purchases.status.CANCELLED') },
  ]);
  return (
    <FilterBar>
      <SearchBox
        label={t('common.search')}
        placeholder={t('purchases.searchHint')}
        value={filter.q}
        onChange={(q) => onChange({ q })}
      />
      <SupplierFilter value={filter.supplierId} onChange={(supplierId) => onChange({ supplierId })} />
      <OptionSelect
        label={t('purchases.list.show')}
        options={shows}
        value={filter.show}
        onChange={(show) => onChange({ show })}
      />
      <PeriodFilter value={filter} onChange={onChange} />
      {filter.articleId && (
        <Chip
          label={`${t('common.article')}: ${filter.articleName}`}
          onDelete={() => onChange({ articleId: '', articleName: '' })}
        />
      )}
      {!filter.articleId && can('stock') && (
        <ArticlePicker
          label={t('purchases.list.byArticle')}
          onPick={({ id, articleNo, name }) => onChange({ articleId: id, articleName: joinParts(articleNo, name) })}
        />
      )}
    </FilterBar>
  );
}
