import type { ConsignmentSupplier } from '@mirvo/domain/api/consignment.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useAddressFilter } from '#ui/address.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { StartButton } from '../documents/links.tsx';
import { NoCostAccess, PurchasingTabs } from '../documents/PurchasingTabs.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { consignmentReportQuery } from './api.ts';
import { ConsignmentReturnDialog, ConsignmentSettleDialog } from './consignmentDialogs.tsx';
import { ConsignorsTable, HistoryCard, LotsCard } from './consignmentTables.tsx';

const CONSIGNMENT = [['consignment']];

export function ConsignmentPage() {
  const t = useT();
  return useCanSeeCost() ? <Consignments /> : <NoCostAccess title={t('purchases.consignment.title')} />;
}

function Consignments() {
  const t = useT();
  const [{ supplier }, setAddress] = useAddressFilter({ supplier: '' });
  const report = useQuery(consignmentReportQuery());
  useInvalidateOnSocketEvents({
    'consignment.changed': CONSIGNMENT,
    'purchase.created': CONSIGNMENT,
    'stock.changed': CONSIGNMENT,
  });

  return (
    <>
      <PageHeader
        title={t('purchases.consignment.title')}
        subtitle={t('purchases.consignment.sub')}
        actions={
          <StartButton adds to={supplier ? path`/purchases/new?supplier=${supplier}` : '/purchases/new'}>
            {t('purchases.new')}
          </StartButton>
        }
      />
      <PurchasingTabs current="/suppliers/consignment" />
      <Loaded query={report}>
        {({ suppliers }) =>
          suppliers.length === 0 ? (
            <NoConsignment />
          ) : (
            <>
              <FilterBar>
                <OptionSelect
                  label={t('purchases.supplier')}
                  options={withEmpty(
                    t('purchases.consignment.allSuppliers'),
                    namedOptions(suppliers.map((row) => row.supplier)),
                  )}
                  value={supplier}
                  onChange={(id) => setAddress({ supplier: id })}
                />
              </FilterBar>
              {supplier ? <SupplierStock key={supplier} supplierId={supplier} /> : <ConsignorsTable rows={suppliers} />}
            </>
          )
        }
      </Loaded>
    </>
  );
}

function NoConsignment() {
  const t = useT();
  return (
    <Card>
      <EmptyState title={t('purchases.consignment.empty')} sub={t('purchases.consignment.emptyHelp')} />
    </Card>
  );
}

function SupplierStock({ supplierId }: { supplierId: string }) {
  const report = useQuery(consignmentReportQuery(supplierId));
  return (
    <Loaded query={report}>
      {({ suppliers: [stock], docs }) =>
        stock ? (
          <>
            <StockFigures stock={stock} />
            <StockActions stock={stock} />
            <LotsCard lots={stock.lots ?? []} />
            {docs && docs.length > 0 && <HistoryCard docs={docs} />}
          </>
        ) : (
          <NoConsignment />
        )
      }
    </Loaded>
  );
}

function StockFigures({ stock }: { stock: ConsignmentSupplier }) {
  const t = useT();
  return (
    <StatGrid>
      <StatCard label={t('purchases.consignment.received')} value={formatCount(stock.received)} />
      <StatCard
        label={t('purchases.consignment.sold')}
        value={formatCount(stock.sold)}
        sub={t('purchases.consignment.returnedN', { count: stock.returned })}
      />
      <StatCard
        label={t('purchases.consignment.inHand')}
        value={formatCount(stock.inHand)}
        sub={formatRupees(stock.inHandValue, 0)}
      />
      <StatCard
        label={t('purchases.consignment.unsettled')}
        value={formatCount(stock.toSettle)}
        sub={formatRupees(stock.toSettleValue, 0)}
        tone={stock.toSettle > 0 ? 'error' : 'default'}
      />
    </StatGrid>
  );
}

function StockActions({ stock: { supplier, toSettle, inHand, lots } }: { stock: ConsignmentSupplier }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [dialog, setDialog] = useState<'settle' | 'return' | null>(null);
  if (!can('purchases', 'create')) return null;
  return (
    <ButtonRow sx={{ mb: 2 }}>
      <Button variant="contained" disabled={toSettle === 0} onClick={() => setDialog('settle')}>
        {t('purchases.consignment.settle')}
      </Button>
      <Button variant="outlined" disabled={inHand === 0} onClick={() => setDialog('return')}>
        {t('purchases.consignment.returnUnsold')}
      </Button>
      {dialog === 'settle' && <ConsignmentSettleDialog supplierId={supplier.id} onClose={() => setDialog(null)} />}
      {dialog === 'return' && (
        <ConsignmentReturnDialog supplierId={supplier.id} lots={lots ?? []} onClose={() => setDialog(null)} />
      )}
    </ButtonRow>
  );
}
