/*
 * Shows one repair job, found by the id in the route, with its status, its next steps and its
 * cards. The outer component runs the query and hands the view to JobDetail once it is loaded.
 * JobDetail works out mayEdit once and passes it down, so the actions, the assignee and the work
 * card agree on whether the job can be changed. A single print function serves both the header
 * button and the notice shown for a newly created job.
 */
import type { RepairJob, RepairJobView } from '@mirvo/domain/api/repair.ts';
import { isRepairOpen, REPAIR_STATUSES, type RepairStatus } from '@mirvo/domain/repair.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { printRepairTicket } from '#topics/print/printSlips.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { RepairStatusChip } from '#topics/repair/RepairStatusChip.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { LinkAlert } from '#ui/LinkAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatusStepper } from '#ui/StatusStepper.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { fetchRepairTicket, repairJobQuery, useFollowRepairChanges } from '../api.ts';
import { CancelJobButton, JobActions } from './JobActions.tsx';
import { AssigneeCard, HistoryCard, JobPairCard, PaymentsCard } from './JobCards.tsx';
import { useJustCreated } from './justCreated.ts';
import { WorkCard } from './WorkCard.tsx';

export function RepairJobDetailPage() {
  const t = useT();
  const view = useQuery(repairJobQuery(useRouteId()));
  // Called outside Loaded, so changes are followed from the first render, also while the job is
  // loading or has failed to load.
  useFollowRepairChanges();
  return (
    <Loaded query={view} errorHeader={<PageHeader title={t('repair.title')} back="/repair" />}>
      {(loaded) => <JobDetail {...loaded} />}
    </Loaded>
  );
}

function JobDetail({ job, payments, events }: RepairJobView) {
  const t = useT();
  const runSlipPrint = useSlipPrint();
  // Both conditions are needed: once isRepairOpen turns false for the status, the next steps, the
  // cancel button and the editing of work and assignee disappear, whatever rights the person has.
  const mayEdit = useCurrentStaffRights().can('repair', 'edit') && isRepairOpen(job.status);
  const printTicket = () =>
    void runSlipPrint(async (shop, options) => {
      // The ticket is fetched at the moment of printing, as it is not part of the loaded view.
      const ticket = await fetchRepairTicket(job.id);
      // The status stands after the spread, so the one on screen wins over a status the ticket
      // might carry.
      await printRepairTicket({ ...ticket, status: job.status }, shop, options);
    });
  // A cancelled job gets an alert in place of the stepper, and filtering out an empty reason
  // avoids a dash with nothing after it. The overdue and unclaimed warnings depend on their own
  // flags, so they can appear together. A missing readyDays is shown as 0 days.
  return (
    <>
      <PageHeader
        back="/repair"
        title={
          <TitleWithChips title={job.number}>
            <RepairStatusChip status={job.status} />
          </TitleWithChips>
        }
        subtitle={joinParts(job.customerName, job.customerPhone)}
        actions={
          <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={printTicket}>
            {t('repair.printTicket')}
          </Button>
        }
      />
      <CreatedNotices job={job} onPrint={printTicket} />
      <Stack spacing={1.5} sx={{ mb: 2 }}>
        {job.status === 'CANCELLED' ? (
          <Alert severity="error">
            {[t('repair.cancelledOn', { date: formatDate(job.cancelledDate) }), job.cancelReason]
              .filter(Boolean)
              .join(' — ')}
          </Alert>
        ) : (
          <RepairStatusStepper status={job.status} />
        )}
        {job.overdue && (
          <Alert severity="warning">{t('repair.overdueSince', { date: formatDate(job.promisedDate) })}</Alert>
        )}
        {job.unclaimed && <Alert severity="warning">{t('repair.waitingDays', { count: job.readyDays ?? 0 })}</Alert>}
        {mayEdit && <JobActions job={job} />}
      </Stack>
      <DetailColumns
        aside={
          <>
            <AssigneeCard job={job} mayEdit={mayEdit} />
            {payments.length > 0 && <PaymentsCard payments={payments} />}
            <HistoryCard events={events} />
            {mayEdit && <CancelJobButton job={job} />}
          </>
        }
      >
        <JobPairCard job={job} />
        <WorkCard job={job} mayEdit={mayEdit} />
      </DetailColumns>
    </>
  );
}

/**
 * The claim warning needs both a failure text and a claim id. It covers the case where the job was
 * created but its claim could not be resolved with it, and links to that claim so it can be dealt
 * with there.
 */
function CreatedNotices({ job, onPrint }: { job: RepairJob; onPrint: () => void }) {
  const t = useT();
  const { isNew, claimFailure, dismiss } = useJustCreated(job.id);
  // Cancelling a job just created hides both notices, so a success message does not stand above
  // the cancellation alert.
  if (!isNew || job.status === 'CANCELLED') return null;
  return (
    <>
      <Alert severity="success" closeText={t('common.close')} onClose={dismiss} sx={{ mb: 2, alignItems: 'center' }}>
        {t('repair.created', { number: job.number })}{' '}
        <Button color="inherit" size="small" startIcon={<PrintOutlinedIcon />} onClick={onPrint} sx={{ ml: 1 }}>
          {t('repair.printTicket')}
        </Button>
      </Alert>
      {claimFailure && job.claimId && (
        <LinkAlert severity="warning" to={path`/claims/${job.claimId}`}>
          {t('repair.claimNo')} {job.claimNo}: {claimFailure}
        </LinkAlert>
      )}
    </>
  );
}

/**
 * The type leaves out CANCELLED, so a caller has to rule that status out first, as JobDetail does
 * by showing its alert instead. Steps follow the order of REPAIR_STATUSES.
 */
function RepairStatusStepper({ status }: { status: Exclude<RepairStatus, 'CANCELLED'> }) {
  const t = useT();
  return <StatusStepper steps={toOptions(REPAIR_STATUSES, (step) => t(`repair.status.${step}`))} status={status} />;
}
