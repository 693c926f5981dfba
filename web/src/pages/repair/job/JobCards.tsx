/*
 * Shows the parts of a repair job as separate cards: the pair, who works on it, the payments and
 * the history. The cards draw from the props they are given, and only the assignee card writes
 * anything back. Payment kinds, payment modes and statuses are turned into message keys from their
 * raw values, so a new value needs a matching message as well.
 */
import type { RepairEvent, RepairJob, RepairPayment } from '@mirvo/domain/api/repair.ts';
import { formatSignedMoney } from '@mirvo/domain/money.ts';
import Link from '@mui/material/Link';
import Stack from '@mui/material/Stack';
import { Link as RouterLink } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { repairPairTypeLabel } from '#topics/repair/repairLabels.ts';
import { AttachmentThumbs } from '#ui/AttachmentThumbs.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, formatDateTime, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { assignRepair } from '../api.ts';
import { parseRepairAssignee, repairAssigneeCode } from '../assignee.ts';
import { AssigneeSelect } from '../AssigneeSelect.tsx';
import { useJobOutcome } from './useJobOutcome.ts';

export function JobPairCard({ job }: { job: RepairJob }) {
  const t = useT();
  // Falsy when the job has no claim, which also drops the claim row from the list below.
  const claimLink = job.claimId && (
    <Link component={RouterLink} to={path`/claims/${job.claimId}`}>
      {job.claimNo}
    </Link>
  );
  // Rows come in two sorts. Type, brand, colour and size keep their label even when the value is
  // missing, while condition, claim and notes are replaced by a falsy entry in place of a row when
  // there is nothing to show.
  return (
    <SectionCard title={t('repair.pair')}>
      <Stack spacing={1.5}>
        <DefinitionList
          rows={[
            [t('repair.f.type'), job.pairType && repairPairTypeLabel(job.pairType)],
            [t('common.brand'), job.brand],
            [t('common.colour'), job.colour && colourLabel(job.colour)],
            [t('common.size'), job.size && sizeLabel(job.size)],
            job.conditionNotes && [t('repair.f.condition'), job.conditionNotes],
            [t('repair.receivedOn'), formatDate(job.date)],
            [t('repair.f.promisedDate'), formatDate(job.promisedDate)],
            claimLink && [t('repair.claimNo'), claimLink],
            job.notes && [t('common.notes'), job.notes],
          ]}
        />
        <AttachmentThumbs files={job.photos} />
      </Stack>
    </SectionCard>
  );
}

export function AssigneeCard({ job, mayEdit }: { job: RepairJob; mayEdit: boolean }) {
  const t = useT();
  // The select works with a single code, which parseRepairAssignee splits into request fields just
  // as the intake form does. repairAssigneeCode goes the other way, from the job to the code shown
  // as selected.
  const assigning = usePosting((code: string) => assignRepair(job.id, parseRepairAssignee(code)), {
    ...useJobOutcome(),
    success: t('common.saved'),
  });
  // This return has to stay below the hooks: mayEdit can turn false while the card is mounted, for
  // instance when the job closes, and React needs the same hooks in the same order on each render.
  if (!mayEdit)
    return <SectionCard title={t('repair.f.assign')}>{job.assignedName ?? t('repair.f.notAssigned')}</SectionCard>;
  // The selected value is read from the job, with no copy kept in this card, so a change reaches
  // it through fresh job data. The select is disabled while a choice is being saved.
  return (
    <SectionCard>
      <AssigneeSelect
        value={repairAssigneeCode(job)}
        assignedName={job.assignedName}
        disabled={assigning.busy}
        onChange={(code) => void assigning.run(code)}
      />
    </SectionCard>
  );
}

export function PaymentsCard({ payments }: { payments: RepairPayment[] }) {
  const t = useT();
  // One payment may be split over several rows, and their mode labels are joined with a plus sign.
  // Two rows of the same mode show that label twice, since nothing merges them.
  return (
    <SectionCard flush title={t('repair.payments')}>
      {payments.map(({ id, kind, date, payments: rows, staffName, note, amount }) => (
        <ListRow
          key={id}
          title={t(`repair.payKind.${kind}`)}
          sub={joinParts(
            formatDate(date),
            rows.map(({ mode }) => t(`common.payModes.${mode}`)).join(' + '),
            staffName,
            note,
          )}
          right={formatSignedMoney(amount)}
        />
      ))}
    </SectionCard>
  );
}

export function HistoryCard({ events }: { events: RepairEvent[] }) {
  const t = useT();
  // Events are listed in the order received. The key joins status and time, so a job that enters
  // the same status twice at different times still gets distinct keys.
  return (
    <SectionCard flush title={t('repair.history')}>
      {events.map(({ toStatus, staffName, note, createdAt }) => (
        <ListRow
          key={toStatus + createdAt}
          title={t(`repair.status.${toStatus}`)}
          sub={joinParts(staffName, note)}
          rightSub={formatDateTime(createdAt)}
        />
      ))}
    </SectionCard>
  );
}
