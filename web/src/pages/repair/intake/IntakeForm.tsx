/*
 * Holds the draft of a new repair job in one form, spread over several cards, and posts it when
 * the button is pressed. On each render jobRequestOf turns the draft into a request or null, and
 * null keeps the button disabled, so what counts as complete and what is sent are decided in one
 * place. Posting creates the job first and then, if the form came from a claim still open for the
 * customer, resolves that claim with the new job's id. Success moves on to the job's page and
 * hands it the outcome as router state.
 */
import type { Claim } from '@mirvo/domain/api/claims.ts';
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { NewRepairRequest, RepairService } from '@mirvo/domain/api/repair.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { sumServiceCharges } from '@mirvo/domain/repair.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useNavigate } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { errorMessage, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { resolveClaim } from '#topics/claims/api.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { PaymentRowsEditor } from '#topics/payments/PaymentRowsEditor.tsx';
import { RepairServicesPicker } from '#topics/repair/RepairServicesPicker.tsx';
import { ActionBar } from '#ui/ActionBar.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { CHANGED_BY_REPAIRS, createRepairJob } from '../api.ts';
import type { JustCreated } from '../job/justCreated.ts';
import { RepairOffPage } from '../RepairOffPage.tsx';
import { MoreCard, PairCard, ReadyByCard } from './IntakeCards.tsx';
import { jobRequestOf, openingDraft, type JobDraft } from './jobDraft.ts';

interface Props {
  /**
   * Undefined when the job does not start from a claim. When it is set, the draft opens under
   * warranty and the warranty switch is locked.
   */
  claim: Claim | undefined;
  /**
   * Null leaves the picker empty, and the picker then takes the focus unless the screen is narrow.
   */
  customer: Customer | null;
  services: RepairService[];
}

/** The job stands even when its claim cannot be settled with it, but somebody must hear that the claim is still open. */
async function takeIn(request: NewRepairRequest, claim: Claim | undefined): Promise<JustCreated> {
  // The job has to come first because resolving the claim needs its id. This call stands outside
  // the try, so a failure here rejects the whole posting and the claim is left untouched.
  const { job } = await createRepairJob(request);
  try {
    // A claim with another customerStatus is left as it is, and with no claim the optional chain
    // gives undefined, so this step is skipped.
    if (claim?.customerStatus === 'OPEN') await resolveClaim(claim.id, { resolution: 'REPAIR', repairJobId: job.id });
    return { jobId: job.id };
  } catch (error) {
    // Returned as text instead of thrown: a throw would report the posting as failed although the
    // job already exists, and saving again would ask for a second one.
    return { jobId: job.id, claimFailure: errorMessage(error) };
  }
}

export function IntakeForm({ claim, customer, services }: Props) {
  const t = useT();
  const navigate = useNavigate();
  const narrow = useIsNarrowScreen();
  // False while the shop's data is still undefined, and the request then goes out without
  // chargeGst.
  const chargesGst = useCurrentShop().data?.settings.gstMode === 'REGULAR';
  const form = useForm(() => openingDraft(customer, claim));
  const { underWarranty, advance } = form.values;
  const request = jobRequestOf(form.values, chargesGst);
  // The id is supplied by usePosting and merged in here, which is why jobRequestOf builds a
  // request without one. The claim is passed beside the request because takeIn needs its status as
  // well as its id.
  const saving = usePosting((job: Omit<NewRepairRequest, 'id'>, id) => takeIn({ ...job, id }, claim), {
    inline: true,
    endsForm: true,
    refresh: [...CHANGED_BY_REPAIRS, ['claims']],
    // Replacing the history entry keeps the Back button from returning to a form that has already
    // been saved. The state carries claimFailure, if there was one, to the job's page.
    onSuccess: (state) => navigate(path`/repair/${state.jobId}`, { replace: true, state }),
  });

  const header = { title: t('repair.new'), back: '/repair' };
  // This one error code swaps the whole form for the off page; other errors appear in the alert
  // above the action bar and leave the form in place.
  if (isApiErrorCode(saving.error, 'LINE_OFF')) return <RepairOffPage {...header} />;
  return (
    <Box sx={{ maxWidth: 760 }}>
      <PageHeader {...header} />
      {claim && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('repair.fromClaim', { number: claim.number })}
        </Alert>
      )}
      <SectionCard>
        <CustomerPicker
          required
          autoFocus={!narrow && !form.values.customer}
          label={t('common.customer')}
          {...form.field('customer')}
        />
      </SectionCard>
      <PairCard form={form} />
      <SectionCard title={t('repair.work')}>
        <Stack spacing={1}>
          <RepairServicesPicker services={services} free={underWarranty} {...form.field('services')} />
          <SwitchField label={t('repair.f.warranty')} disabled={claim !== undefined} {...form.field('underWarranty')} />
        </Stack>
      </SectionCard>
      <ReadyByCard form={form} />
      {!underWarranty && (
        <SectionCard title={t('repair.f.advance')}>
          <PaymentRowsEditor rows={advance} onChange={(rows) => form.set({ advance: rows })} />
        </SectionCard>
      )}
      <MoreCard form={form} chargesGst={chargesGst} />
      <ErrorAlert error={saving.error} />
      <ActionBar summary={<RunningTotal {...form.values} />}>
        <Button
          variant="contained"
          size="large"
          disabled={!request}
          loading={saving.busy}
          onClick={() => request && void saving.run(request)}
        >
          {t('repair.saveJob')}
        </Button>
      </ActionBar>
    </Box>
  );
}

/**
 * Under warranty the advance counts as 0 even if rows were filled in earlier. With 500 typed and
 * the switch then turned on, the line shows no charge and no advance, which agrees with what
 * jobRequestOf sends.
 */
function RunningTotal({ underWarranty, services, advance, promisedDate }: JobDraft) {
  const t = useT();
  const paid = underWarranty ? 0 : sumPayments(advance);
  return (
    <TwoLines
      main={
        <b>
          {underWarranty ? t('repair.noCharge') : `${t('repair.charges')} ${formatRupees(sumServiceCharges(services))}`}
        </b>
      }
      sub={joinParts(paid > 0 && `${t('repair.advance')} ${formatRupees(paid)}`, formatDateOrBlank(promisedDate))}
    />
  );
}
