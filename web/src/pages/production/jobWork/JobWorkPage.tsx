/*
 * Shows one job work challan with its goods and receipts, and offers what can still be done with
 * it. The loaded view is handed down to the header, cards and dialogs, so they all work from the
 * same data. The header keeps the only local state: which dialog is open, and whether the user has
 * just come from saving the challan and should be offered a print.
 */
import type { JobWorkView } from '@mirvo/domain/api/production/jobWork.ts';
import { isOpenJob } from '@mirvo/domain/production.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import { printJobWorkChallan } from '#topics/print/production/jobWorkChallan.ts';
import { useShopProductionStages } from '#topics/print/production/texts.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { cancelJob, jobQuery, karigarsQuery } from '../api.ts';
import { JobStatusChip } from '../kit/chips.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { CancelDialog } from '../kit/saving.tsx';
import { JobDetailsCard, JobFigures, JobGoodsCards, JobReceiptsCard } from './jobCards.tsx';
import { CloseJobDialog, ReceiveDialog, SendMoreDialog } from './jobDialogs.tsx';

const BACK = '/production/jobwork';

export function JobWorkPage() {
  const t = useT();
  // The job id comes from the route. If loading fails there is no job to head the page, so a
  // general header with the same way back takes its place.
  const query = useQuery(jobQuery(useRouteId()));
  return (
    <ProductionLoaded query={query} errorHeader={<PageHeader back={BACK} title={t('production.jobs.title')} />}>
      {(view) => (
        <>
          <JobHeader view={view} />
          <JobFigures view={view} />
          <DetailColumns aside={<JobDetailsCard view={view} />}>
            <JobGoodsCards job={view.job} />
            <JobReceiptsCard receipts={view.receipts} />
          </DetailColumns>
        </>
      )}
    </ProductionLoaded>
  );
}

/** True on arriving from the new challan. The mark leaves the address at once, so that a reload does not repeat it. */
function useJustSaved(): [boolean, () => void] {
  const [params, setParams] = useSearchParams();
  const marked = params.get('print') === '1';
  // Reads the mark only on the first render. The effect below removes it from the address, and
  // marked then turns false, so without this copy the notice would vanish at once.
  const [shown, setShown] = useState(marked);
  useEffect(() => {
    // Clears all search parameters, not just the mark. Replacing the history entry keeps the back
    // button from returning to the marked address. The next run finds no mark and does nothing, so
    // there is no loop.
    if (marked) setParams({}, { replace: true });
  }, [marked, setParams]);
  return [shown, () => setShown(false)];
}

function JobHeader({ view }: { view: JobWorkView }) {
  const t = useT();
  const { canCreate, canEdit, canDelete } = useProductionRights();
  const { nameOfStage } = useShopProductionStages();
  const runSlipPrint = useSlipPrint();
  const { job } = view;
  // Undefined while the list loads or if the worker is not in it. The page title therefore uses
  // the name stored on the job, and only the printed challan is given this record.
  const worker = useQuery(karigarsQuery).data?.find(({ karigar }) => karigar.id === job.workerId)?.karigar;
  const [justSaved, dismiss] = useJustSaved();
  // A single value, so two dialogs can never be open together.
  const [dialog, setDialog] = useState<'receive' | 'issue' | 'close' | 'cancel' | null>(null);
  // Receiving, sending more, closing and cancelling are all offered only while this holds.
  // Printing is always possible.
  const open = isOpenJob(job);
  const shared = { view, onClose: () => setDialog(null) };

  function print() {
    // Printing from either button fulfils the notice, so it goes away before the print starts and
    // even if the print fails.
    dismiss();
    // An empty stage name falls through to the description too, which ?? would not do.
    const work = nameOfStage(job.process) || job.description;
    return runSlipPrint((shop, { lang }) => printJobWorkChallan({ job, worker, work }, shop, lang));
  }

  // Each step needs its own right besides an open job. Cancelling also needs that nothing has been
  // received yet; after the first receipt the button disappears.
  const actions = (
    <>
      {open && canCreate && (
        <Button variant="contained" onClick={() => setDialog('receive')}>
          {t('production.jobs.receiveTitle')}
        </Button>
      )}
      <ReportPrintButton label={t('production.jobs.printChallan')} onPrint={print} />
      {open && canCreate && (
        <Button variant="outlined" onClick={() => setDialog('issue')}>
          {t('production.jobs.issueTitle')}
        </Button>
      )}
      {open && canEdit && (
        <Button variant="outlined" onClick={() => setDialog('close')}>
          {t('production.jobs.closeTitle')}
        </Button>
      )}
      {open && canDelete && view.receipts.length === 0 && (
        <Button color="error" onClick={() => setDialog('cancel')}>
          {t('production.jobs.cancel')}
        </Button>
      )}
    </>
  );
  return (
    <>
      <PageHeader
        back={BACK}
        title={job.workerName}
        actions={actions}
        subtitle={
          <TitleWithChips title={joinParts(job.number, formatDate(job.date))}>
            <JobStatusChip status={job.status} />
          </TitleWithChips>
        }
      />
      {justSaved && open && (
        <Alert severity="success" closeText={t('common.close')} onClose={dismiss} sx={{ mb: 2, alignItems: 'center' }}>
          {t('production.jobs.savedPrint')}{' '}
          <Button color="inherit" size="small" onClick={() => void print()}>
            {t('production.jobs.printChallan')}
          </Button>
        </Alert>
      )}
      {dialog === 'receive' && <ReceiveDialog {...shared} />}
      {dialog === 'issue' && <SendMoreDialog {...shared} />}
      {dialog === 'close' && <CloseJobDialog {...shared} />}
      {dialog === 'cancel' && (
        <CancelDialog
          title={t('production.jobs.cancelTitle', { no: job.number })}
          body={t('production.jobs.cancelBody')}
          confirmLabel={t('production.jobs.cancel')}
          onConfirm={(reason) => cancelJob(job.id, reason)}
          onClose={shared.onClose}
        />
      )}
    </>
  );
}
