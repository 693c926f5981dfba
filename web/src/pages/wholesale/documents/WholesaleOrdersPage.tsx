import type { OrderRow } from '@mirvo/domain/api/wholesale/documents.ts';
import { OPEN_ORDER_STATUSES } from '@mirvo/domain/wholesale.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, dateColumn, numberColumn, partyColumn, rupeesColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';

export function WholesaleOrdersPage() {
  const t = useT();
  const [{ all, q }, setFilter] = useAddressFilter<{ all: boolean; q: string }>({ all: false, q: '' });
  const orders = useQuery(wholesaleQueries.orders({ status: all ? '' : OPEN_ORDER_STATUSES.join(','), q }));
  const addButton = <CreateButton label={t('wholesale.order.new')} to="/wholesale/orders/new" />;

  function dispatchBy({ expectedDate, late }: OrderRow) {
    const date = formatDateOrBlank(expectedDate);
    return late ? <Verdict bad>{joinParts(date, t('wholesale.order.late'))}</Verdict> : date;
  }

  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.order.title')}
        actions={
          <>
            <Button variant="outlined" component={Link} to="/wholesale/reports?r=pending-orders">
              {t('wholesale.order.pendingBySize')}
            </Button>
            {addButton}
          </>
        }
      />
      <FilterBar>
        <FilterChips
          dense
          value={all ? 'all' : 'open'}
          onChange={(view) => setFilter({ all: view === 'all' })}
          options={[
            { value: 'open', label: t('wholesale.order.openOnly') },
            { value: 'all', label: t('common.all') },
          ]}
        />
        <SearchBox
          placeholder={t('wholesale.order.searchHint')}
          value={q}
          onChange={(text) => setFilter({ q: text })}
        />
      </FilterBar>
      <WholesaleLoaded query={orders}>
        {(rows) => (
          <WholesaleTable<OrderRow>
            rows={rows}
            rowLink={(order) => path`/wholesale/orders/${order.id}`}
            alert={(order) => order.late}
            empty={
              <EmptyState title={t(all ? 'wholesale.order.none' : 'wholesale.order.noneOpen')} action={addButton} />
            }
            columns={[
              numberColumn(t('wholesale.order.no'), (order) => order.number, 'order'),
              countColumn(
                t('wholesale.order.pending'),
                (order) => order.pendingPairs ?? order.pairs - order.dispatchedPairs,
                { bold: true },
              ),
              partyColumn((order) => order.customer),
              dateColumn(t('common.date'), (order) => order.date),
              { label: t('wholesale.order.expected'), text: (order) => order.expectedDate, node: dispatchBy },
              {
                label: t('wholesale.order.sentOf'),
                text: (order) => `${order.dispatchedPairs} / ${order.pairs}`,
                num: true,
              },
              rupeesColumn(t('wholesale.col.value'), (order) => order.value),
            ]}
          />
        )}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}
