/*
 * Shows job work from two sides: challans, open or closed, and what each worker still holds. The
 * tab decides which component is mounted, and each one runs its own query, so the page itself
 * loads no list. Rows lead to the job and cards also to the worker's account. Money appears only
 * to those with the right to see production cost, while pairs and material quantities are shown to
 * everyone who gets the list.
 */
import type { WorkerHolding } from '@mirvo/domain/api/production/jobWork.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { milliQtyText, useShopProductionStages } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { holdingsQuery, jobListQuery } from '../api.ts';
import { JobStatusChip, KarigarBalanceChip } from '../kit/chips.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { jobLink, karigarLink } from '../kit/links.ts';
import { useProductionRights } from '../kit/rights.ts';

export function JobWorkListPage() {
  const t = useT();
  const { canCreate } = useProductionRights();
  // The page starts on the open challans. Once 'outside' has been branched off below, TypeScript
  // knows that only 'open' or 'closed' is left, which is what ChallanList accepts.
  const [tab, setTab] = useAddressChoice('tab', ['open', 'closed', 'outside'], 'open');
  return (
    <>
      <PageHeader
        title={t('production.jobs.title')}
        subtitle={t('production.jobs.subtitle')}
        actions={
          canCreate && <AddButton variant="contained" label={t('production.jobs.new')} to="/production/jobwork/new" />
        }
      />
      <FilterChips
        value={tab}
        onChange={setTab}
        options={[
          { value: 'open', label: t('production.jobs.tabOpen') },
          { value: 'closed', label: t('production.jobs.tabClosed') },
          { value: 'outside', label: t('production.jobs.tabOutside') },
        ]}
      />
      {tab === 'outside' ? <Holdings /> : <ChallanList tab={tab} />}
    </>
  );
}

function ChallanList({ tab }: { tab: 'open' | 'closed' }) {
  const t = useT();
  // Jobs carry only a stage code, which this lookup turns into the name shown in the row.
  const { nameOfStage } = useShopProductionStages();
  // The tab is part of the query, so switching between open and closed asks for another list
  // instead of filtering one already loaded.
  const list = useQuery(jobListQuery(tab));
  // Decides which count a row shows. An open challan shows the pairs still outside, a closed one
  // the pairs that came back; number and caption must switch together. It also picks the text for
  // an empty list: help on starting for open challans, a plain no-match line for closed ones.
  const open = tab === 'open';
  return (
    <ProductionLoaded query={list}>
      {(jobs) => (
        <ListCard
          empty={
            open ? (
              <EmptyState title={t('production.jobs.empty')} sub={t('production.jobs.emptyHelp')} />
            ) : (
              t('production.noMatch')
            )
          }
        >
          {jobs.map((job) => (
            <ListRow
              key={job.id}
              to={jobLink(job.id)}
              tone={job.overdue ? 'error' : undefined}
              title={job.workerName}
              sub={joinParts(job.number, formatDate(job.date), job.articleNo, nameOfStage(job.process))}
              chips={
                <>
                  <JobStatusChip status={job.status} />
                  {job.overdue && <ToneChip tone="error" label={t('production.jobs.overdue')} />}
                </>
              }
              right={pairsText(open ? job.pairsOutside : job.receivedPairs)}
              rightSub={t(open ? 'production.jobs.outsideShort' : 'production.jobs.receivedShort')}
            />
          ))}
        </ListCard>
      )}
    </ProductionLoaded>
  );
}

/**
 * Gives one card per worker, keyed by worker id, so the query must return each worker once. An
 * empty result gets a message of its own, as there is no surrounding list card to show one.
 */
function Holdings() {
  const t = useT();
  const query = useQuery(holdingsQuery);
  return (
    <ProductionLoaded query={query}>
      {(holdings) =>
        holdings.length === 0 ? (
          <EmptyState title={t('production.jobs.nothingOutside')} />
        ) : (
          holdings.map((holding) => <HoldingCard key={holding.worker.id} {...holding} />)
        )
      }
    </ProductionLoaded>
  );
}

/**
 * Sums up one worker on top and lists the jobs below. The totals come ready in the holding and are
 * not added up from the jobs here. In a job row the pairs still outside stand above the number
 * sent, such as 4 of 10, and the due date is left out when the job has none.
 */
function HoldingCard({ worker, pairsOutside, materialValue, balance, materials, jobs }: WorkerHolding) {
  const t = useT();
  // Hides both the value of the material outside and the balance of the worker. The material
  // quantities in the hint below stay visible, since they reveal no price.
  const { canSeeProductionCost } = useProductionRights();
  const { nameOfStage } = useShopProductionStages();
  return (
    <SectionCard
      flush
      title={worker.name}
      actions={
        <Button component={Link} to={karigarLink(worker.id)}>
          {t('production.jobs.account')}
        </Button>
      }
    >
      <Stack spacing={0.5} sx={{ px: 2, pb: 1.5, borderBottom: 1, borderColor: 'divider' }}>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 3 }}>
          <span>
            {t('production.jobs.pairsOutside')}: <b>{formatCount(pairsOutside)}</b>
          </span>
          {canSeeProductionCost && (
            <span>
              {t('production.jobs.materialOutside')}: <b>{formatRupees(materialValue, 0)}</b>
            </span>
          )}
          {canSeeProductionCost && <KarigarBalanceChip balance={balance} />}
        </Box>
        <Hint>
          {joinParts(...materials.map(({ name, outsideMilli, unit }) => `${name} ${milliQtyText(outsideMilli, unit)}`))}
        </Hint>
      </Stack>
      {jobs.map((job) => (
        <ListRow
          key={job.id}
          to={jobLink(job.id)}
          title={joinParts(job.number, job.articleNo)}
          sub={joinParts(
            formatDate(job.date),
            nameOfStage(job.process),
            job.expectedDate && t('production.jobs.dueBack', { date: formatDate(job.expectedDate) }),
          )}
          right={pairsText(job.pairsOutside)}
          rightSub={t('production.jobs.ofSent', { count: job.sentPairs })}
        />
      ))}
    </SectionCard>
  );
}
