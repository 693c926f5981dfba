/*
 * Shows one karigar or jobworker: name, phone, actions, recent work and jobs, plus the account for
 * those who may see production costs. The route's id drives a single query, and its answer is
 * handed down whole as `detail`, so the header, the balance chip and the pay dialog work from the
 * same reading. The statement alone loads separately, by karigar id and period. Rights decide
 * which parts are mounted at all, and the actions keep one state that says which dialog is open.
 */
import type { KarigarDetail } from '@mirvo/domain/api/production/karigars.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { useShopProductionStages } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { karigarQuery } from '../api.ts';
import { KarigarBalanceChip } from '../kit/chips.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { JobRow, RowsCard } from '../kit/rows.tsx';
import { KarigarDialog } from './KarigarDialog.tsx';
import { PayKarigarDialog } from './PayKarigarDialog.tsx';
import { StatementCard } from './StatementCard.tsx';
import { WorkListRow } from './WorkListRow.tsx';

/**
 * Used by the error header and by the loaded header alike, so the way back stays the same when the
 * karigar cannot be loaded.
 */
const BACK = '/production/karigars';

export function KarigarPage() {
  const t = useT();
  const query = useQuery(karigarQuery(useRouteId()));
  return (
    <ProductionLoaded query={query} errorHeader={<PageHeader back={BACK} title={t('production.karigar')} />}>
      {(detail) => <KarigarScreen detail={detail} />}
    </ProductionLoaded>
  );
}

/**
 * Rendered from the loaded answer, so `detail` is complete here and the screen needs no loading
 * state of its own.
 */
function KarigarScreen({ detail }: { detail: KarigarDetail }) {
  const t = useT();
  // Guards the balance, the rate card and the statement together. Without the right StatementCard
  // is not mounted, so its query does not start from this page.
  const { canSeeProductionCost } = useProductionRights();
  const { nameOfStage } = useShopProductionStages();
  const { karigar, balance, rates, work, jobs } = detail;
  // Any kind other than JOBWORKER gets the KARIGAR label, so a new worker kind would need a case
  // of its own here.
  const kind = t(karigar.kind === 'JOBWORKER' ? 'production.workerKind.JOBWORKER' : 'production.workerKind.KARIGAR');
  // `rates` can be absent, which counts as no rates. With nothing to join, the card falls back to
  // the text for the shop's rates. Rates are in paise and go to formatRupees undivided: 1250
  // stands for 12.50 rupees.
  const rateCard = joinParts(
    ...(rates ?? []).map(({ stage, ratePaise }) => `${nameOfStage(stage)} ${formatRupees(ratePaise)}`),
  );
  return (
    <>
      <PageHeader
        back={BACK}
        title={karigar.name}
        subtitle={joinParts(kind, karigar.phone)}
        actions={<KarigarActions detail={detail} />}
      />
      {canSeeProductionCost && (
        <>
          <StatGrid>
            <StatCard label={t('production.karigars.balanceNow')} value={<KarigarBalanceChip balance={balance} />} />
            <StatCard
              label={t('production.karigars.rateCard')}
              value={
                <Typography sx={{ fontWeight: 600, fontSize: { xs: 13, sm: 16 } }}>
                  {rateCard || t('production.karigars.shopRates')}
                </Typography>
              }
            />
          </StatGrid>
          <StatementCard karigarId={karigar.id} />
        </>
      )}
      <RowsCard title={t('production.karigars.recentWork')} empty={t('production.work.listEmpty')}>
        {work.map((entry) => (
          <WorkListRow
            key={entry.id}
            entry={entry}
            title={joinParts(nameOfStage(entry.stage), pairsText(entry.pairs))}
            sub={joinParts(formatDate(entry.date), entry.orderNo)}
          />
        ))}
      </RowsCard>
      {jobs.length > 0 && (
        <SectionCard flush title={t('production.jobs.title')}>
          {jobs.map((job) => (
            <JobRow key={job.id} job={job} title={job.number} sub={joinParts(formatDate(job.date), job.articleNo)} />
          ))}
        </SectionCard>
      )}
    </>
  );
}

function KarigarActions({ detail }: { detail: KarigarDetail }) {
  const t = useT();
  const { karigar, rates } = detail;
  // Paying needs two rights, since the pay dialog shows the balance: canCreate alone gives just
  // the link to enter work.
  const { canCreate, canEdit, canSeeProductionCost } = useProductionRights();
  // One value for all three dialogs, so no two can be open together. 'payment' and 'advance' also
  // serve as the `kind` of PayKarigarDialog, so renaming them here means changing its props and
  // message keys as well.
  const [dialog, setDialog] = useState<'payment' | 'advance' | 'edit' | null>(null);
  const close = () => setDialog(null);
  return (
    <>
      {canCreate && (
        <AddButton
          variant="outlined"
          label={t('production.work.add')}
          to={path`/production/karigars?tab=work&karigar=${karigar.id}`}
        />
      )}
      {canCreate && canSeeProductionCost && (
        <>
          <Button variant="contained" onClick={() => setDialog('payment')}>
            {t('production.pay.payment')}
          </Button>
          <Button variant="outlined" onClick={() => setDialog('advance')}>
            {t('production.pay.advance')}
          </Button>
        </>
      )}
      {canEdit && (
        <Button variant="outlined" onClick={() => setDialog('edit')}>
          {t('common.edit')}
        </Button>
      )}
      {dialog === 'edit' && <KarigarDialog karigar={karigar} rates={rates} onClose={close} />}
      {(dialog === 'payment' || dialog === 'advance') && (
        <PayKarigarDialog kind={dialog} detail={detail} onClose={close} />
      )}
    </>
  );
}
