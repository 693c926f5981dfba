/*
 * Lists the labour spent on an order in two cards: work done by karigars and jobs given out to job
 * workers. Both read their rows from the loaded order view and offer an add link while the order
 * is open and the user may create. The links carry the order id in the query string, so the page
 * they open can tell which order it is for.
 */
import type { ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { isOpenOrder } from '@mirvo/domain/production.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { stageNameIn } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { JobRow, RowsCard } from '../kit/rows.tsx';

export function OrderWorkCard({ view: { order, work } }: { view: ProductionOrderView }) {
  const t = useT();
  const { canCreate, canSeeProductionCost } = useProductionRights();
  // Comes to false when the order is closed or the right is missing, and the card then gets no
  // button.
  const enter = isOpenOrder(order) && canCreate && (
    <AddButton label={t('production.work.add')} to={path`/production/karigars?tab=work&order=${order.id}`} />
  );
  // Cancelled work stays in the list with a word saying so, and its pairs are still shown. The
  // amount needs the right to see production cost.
  return (
    <RowsCard title={t('production.orders.workTitle')} actions={enter} empty={t('production.orders.noWork')}>
      {work.map(({ id, karigarName, stage, date, status, pairs, amount }) => (
        <ListRow
          key={id}
          title={joinParts(karigarName, stageNameIn(order.stages, stage))}
          sub={joinParts(formatDate(date), status === 'CANCELLED' && t('production.cancelled'))}
          right={pairsText(pairs)}
          rightSub={canSeeProductionCost && formatRupees(amount)}
        />
      ))}
    </RowsCard>
  );
}

export function OrderJobsCard({ view: { order, jobs } }: { view: ProductionOrderView }) {
  const t = useT();
  const { canCreate } = useProductionRights();
  // The same two conditions as for adding work, but this leads to a page for a new job.
  const send = isOpenOrder(order) && canCreate && (
    <AddButton label={t('production.jobs.new')} to={path`/production/jobwork/new?order=${order.id}`} />
  );
  return (
    <RowsCard title={t('production.orders.jobsTitle')} actions={send} empty={t('production.orders.noJobs')}>
      {jobs.map((job) => (
        <JobRow key={job.id} job={job} title={joinParts(job.number, job.workerName)} sub={formatDate(job.date)} />
      ))}
    </RowsCard>
  );
}
