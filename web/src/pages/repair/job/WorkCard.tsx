/*
 * Shows the services and charges of a job, and opens dialogs to edit the work or take a further
 * advance. WorkCard decides which dialog is open, Charges only displays figures, and
 * EditWorkDialog keeps its own rows until they are saved. Under warranty the amounts are hidden
 * and no advance is offered, in line with the intake form. Each dialog is given a source built on
 * the job's query, so it is not tied only to the copy first shown.
 */
import type { RepairJob } from '@mirvo/domain/api/repair.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { isRepairOpen } from '@mirvo/domain/repair.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { HeldAdvance } from '#topics/payments/HeldAdvance.tsx';
import { MoneyInDialog } from '#topics/payments/MoneyInDialog.tsx';
import { repairSummaryQuery } from '#topics/repair/api.ts';
import { repairServiceLabel } from '#topics/repair/repairLabels.ts';
import { RepairServicesPicker } from '#topics/repair/RepairServicesPicker.tsx';
import { newRepairServiceRow, repairServicesPayload } from '#topics/repair/serviceRows.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { useForm } from '#ui/useForm.ts';
import { repairJobQuery, saveRepairWork, takeRepairAdvance } from '../api.ts';
import { useJobOutcome } from './useJobOutcome.ts';

export function WorkCard({ job, mayEdit }: { job: RepairJob; mayEdit: boolean }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [dialog, setDialog] = useState<'work' | 'advance' | null>(null);
  // Spread whole into the advance dialog. EditWorkDialog takes only onClose from here and calls
  // useJobOutcome for itself.
  const saved = { ...useJobOutcome(), success: t('common.saved'), onClose: () => setDialog(null) };
  const { id, services, underWarranty } = job;
  // The figure picked out is the advance already held, the same one shown in the advance dialog.
  // The last argument is true only while that dialog is open.
  const source = useShownFigures(repairJobQuery(id), (now) => now.job.advanceTotal, dialog === 'advance');

  // The two buttons have different gates. Editing follows mayEdit, while taking an advance asks
  // for the create right, an open job and no warranty, so a person may see one without the other.
  // Under warranty each service is still listed, with an empty text where the charge would be.
  return (
    <SectionCard
      title={t('repair.work')}
      actions={
        mayEdit && (
          <Button size="small" onClick={() => setDialog('work')}>
            {t('repair.editCharges')}
          </Button>
        )
      }
    >
      <Stack spacing={1.5}>
        {underWarranty && <Alert severity="info">{t('repair.warrantyNote')}</Alert>}
        {services.length > 0 ? (
          <DefinitionList
            figures
            rows={services.map((row) => [repairServiceLabel(row), underWarranty ? '' : formatRupees(row.charge)])}
          />
        ) : (
          <Typography color="textSecondary">{t('repair.noServices')}</Typography>
        )}
        {!underWarranty && <Charges job={job} />}
        {!underWarranty && isRepairOpen(job.status) && can('repair', 'create') && (
          <Button variant="outlined" onClick={() => setDialog('advance')} sx={{ alignSelf: 'flex-start' }}>
            {t('repair.act.advance')}
          </Button>
        )}
      </Stack>
      {dialog === 'work' && <EditWorkDialog job={job} onClose={saved.onClose} />}
      <MoneyInDialog
        {...saved}
        open={dialog === 'advance'}
        withDate
        title={t('repair.act.advance')}
        subtitle={job.number}
        info={<HeldAdvance amount={job.advanceTotal} />}
        source={source}
        confirmLabel={t('customers.money.receive')}
        onSubmit={(money) => takeRepairAdvance(id, money)}
      />
    </SectionCard>
  );
}

function Charges({ job }: { job: RepairJob }) {
  const t = useT();
  // Once the job is no longer open, the estimate, advance and balance rows drop out and the total
  // remains. For a cancelled job that total is labelled as the amount kept.
  const { status, estimateTotal, total, advanceTotal, balance } = job;
  const isOpen = isRepairOpen(status);
  const bold = (amount: number, color?: string) => <MoneyText bold size={16} value={amount} color={color} />;
  // The estimate appears only where it tells something new: with 500 estimated and a total of 500
  // there is no row, with a total of 650 the 500 is shown. An estimate of 0 still counts, as only
  // null and undefined are ruled out. A balance of -200 reads as 200 to return in the normal
  // colour, while 300 still due is shown in the alert colour.
  return (
    <>
      <Divider />
      <DefinitionList
        figures
        rows={[
          isOpen &&
            estimateTotal != null &&
            estimateTotal !== total && [t('repair.f.estimate'), formatRupees(estimateTotal)],
          [t(status === 'CANCELLED' ? 'repair.kept' : 'repair.charges'), bold(total)],
          isOpen && [t('repair.advance'), formatRupees(advanceTotal)],
          isOpen && [
            t(balance < 0 ? 'repair.toReturn' : 'repair.balance'),
            bold(Math.abs(balance), balance > 0 ? THEME_COLOURS.alert : undefined),
          ],
          job.taxMode === 'INCLUSIVE' && [t('repair.gstIncl'), formatPercent(job.gstRateBp)],
        ]}
      />
    </>
  );
}

function EditWorkDialog({ job, onClose }: { job: RepairJob; onClose: () => void }) {
  const t = useT();
  // An empty list until the summary arrives. The rows already on the job do not depend on it,
  // since they come from the job itself.
  const services = useQuery(repairSummaryQuery).data?.services ?? [];
  const form = useForm(() => ({ rows: job.services.map(newRepairServiceRow) }));
  const { rows } = form.values;
  // The warranty flag is taken from the job and cannot be changed here; it goes both to the picker
  // and into the payload, so the two treat charges by the same flag.
  return (
    <FormDialog
      {...useJobOutcome()}
      title={t('repair.editCharges')}
      onSubmit={() => saveRepairWork(job.id, repairServicesPayload(rows, job.underWarranty))}
      source={form.record(async () => {
        // Reads the job again instead of using the prop, which may be older than what is stored.
        const now = await readAgain(repairJobQuery(job.id));
        // Mapped by the same function as the opening values, so the form's rows and the reread
        // ones have the same shape.
        return { rows: now.job.services.map(newRepairServiceRow) };
      })}
      success={t('common.saved')}
      onClose={onClose}
    >
      <RepairServicesPicker {...form.field('rows')} services={services} free={job.underWarranty} />
    </FormDialog>
  );
}
