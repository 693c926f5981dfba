import type { JobMaterial, JobReceiptRow, JobWork, JobWorkView } from '@mirvo/domain/api/production/jobWork.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { jobWorkSizes } from '@mirvo/domain/production.ts';
import MuiLink from '@mui/material/Link';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { milliQtyText, useShopProductionStages } from '#topics/print/production/texts.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { KarigarBalanceChip } from '../kit/chips.tsx';
import { materialColumn, qtyColumn } from '../kit/columns.tsx';
import { cellsToGrid, pairsGrid } from '../kit/grid.ts';
import { orderLink } from '../kit/links.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { RowsCard } from '../kit/rows.tsx';

export function JobFigures({ view: { job, pairsOutside } }: { view: JobWorkView }) {
  const t = useT();
  return (
    <StatGrid oneRow>
      <StatCard label={t('production.jobs.sent')} value={formatCount(job.sentPairs)} />
      <StatCard
        label={t('production.jobs.back')}
        value={formatCount(job.receivedPairs)}
        tone="success"
        sub={job.rejectedPairs > 0 && t('production.jobs.rejectedN', { count: job.rejectedPairs })}
      />
      <StatCard
        label={t('production.jobs.outsideShort')}
        value={formatCount(pairsOutside)}
        tone={pairsOutside > 0 ? 'error' : 'default'}
        sub={job.lostPairs > 0 && t('production.jobs.lostN', { count: job.lostPairs })}
      />
    </StatGrid>
  );
}

export function JobDetailsCard({ view: { job, balance } }: { view: JobWorkView }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { nameOfStage } = useShopProductionStages();
  const order = job.orderId && (
    <MuiLink component={Link} to={orderLink(job.orderId)}>
      {job.orderNo}
    </MuiLink>
  );
  const account = <KarigarBalanceChip balance={balance} />;
  return (
    <SectionCard title={t('common.details')}>
      <DefinitionList
        rows={[
          job.process && [t('production.jobs.process'), nameOfStage(job.process)],
          job.description && [t('production.jobs.description'), job.description],
          job.articleNo && [t('common.article'), job.articleNo],
          order && [t('production.jobs.order'), order],
          [t('production.jobs.expected'), formatDate(job.expectedDate)],
          canSeeProductionCost &&
            job.ratePaise != null && [t('production.jobs.ratePerPair'), formatRupees(job.ratePaise)],
          canSeeProductionCost && [t('production.jobs.chargesSoFar'), formatRupees(job.charges)],
          canSeeProductionCost && [t('production.karigars.balanceNow'), account],
          canSeeProductionCost && Boolean(job.deducted) && [t('production.jobs.deduct'), formatRupees(job.deducted)],
          job.closedOn && [t('production.jobs.closedOn'), joinParts(formatDate(job.closedOn), job.closeNote)],
          job.cancelReason && [t('production.jobs.cancelReason'), job.cancelReason],
          job.note && [t('common.notes'), job.note],
        ]}
      />
    </SectionCard>
  );
}

export function JobGoodsCards({ job }: { job: JobWork }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { pairs, materials, shortage } = job;
  const unitOf = (id: string) => materials.find(({ materialId }) => materialId === id)?.unit;
  return (
    <>
      {pairs.length > 0 && (
        <SectionCard title={t('production.jobs.pairsTitle')}>
          <PairsGrid
            cells={pairs}
            sizes={jobWorkSizes(job)}
            value={cellsToGrid(pairs, (cell) => cell.outside)}
            hints={pairsGrid(pairs)}
            hintLabel={t('production.jobs.gridHelp')}
          />
        </SectionCard>
      )}
      {materials.length > 0 && (
        <SectionCard flush title={t('production.jobs.materialTitle')}>
          <DataTable<JobMaterial>
            bare
            rows={materials}
            columns={[
              materialColumn(),
              qtyColumn(t('production.jobs.sent'), (row) => row.issuedMilli),
              qtyColumn(t('production.jobs.back'), (row) => row.returnedMilli),
              qtyColumn(t('production.jobs.outsideShort'), (row) => row.outsideMilli, true),
              canSeeProductionCost && {
                header: t('production.ledgerCols.value'),
                money: (row) => row.outsideValue,
                decimals: 0,
              },
            ]}
          />
        </SectionCard>
      )}
      {shortage.length > 0 && (
        <SectionCard title={t('production.jobs.materialShort')}>
          {joinParts(
            ...shortage.map(
              ({ materialId, name, qtyMilli }) => `${name} ${milliQtyText(qtyMilli, unitOf(materialId))}`,
            ),
          )}
        </SectionCard>
      )}
    </>
  );
}

export function JobReceiptsCard({ receipts }: { receipts: JobReceiptRow[] }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  return (
    <RowsCard title={t('production.jobs.receipts')} empty={t('production.jobs.noReceipts')}>
      {receipts.map(({ id, date, receivedPairs, rejectedPairs, note, charges }) => (
        <ListRow
          key={id}
          title={formatDate(date)}
          sub={joinParts(rejectedPairs > 0 && t('production.jobs.rejectedN', { count: rejectedPairs }), note)}
          right={pairsText(receivedPairs)}
          rightSub={canSeeProductionCost && formatRupees(charges)}
        />
      ))}
    </RowsCard>
  );
}
