/*
 * Loads what the intake form needs before mounting it: the repair summary with its services, and
 * the claim or customer named in the query string. With a claim, the customer id is taken from the
 * claim, so the customer is looked up only after the claim has arrived.
 */
import { useQuery } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { claimQuery } from '#topics/claims/api.ts';
import { repairSummaryQuery } from '#topics/repair/api.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { intakeCustomerQuery } from '../api.ts';
import { RepairOffPage } from '../RepairOffPage.tsx';
import { IntakeForm } from './IntakeForm.tsx';

export function NewRepairJobPage() {
  const t = useT();
  const [params] = useSearchParams();
  const claimId = params.get('claim');
  const summary = useQuery(repairSummaryQuery);
  // Disabled without a claim id, so this query does not fetch with the blank filler id.
  const claiming = useQuery({ ...claimQuery(claimId ?? ''), enabled: Boolean(claimId) });
  const claim = claiming.data?.claim;
  const customer = useQuery(intakeCustomerQuery(claimId ? claim?.customerId : params.get('customerId')));

  if (summary.data?.lineOn === false) return <RepairOffPage title={t('repair.new')} back="/repair" />;
  // Without its claim the form would take a warranty repair as one to be paid for.
  const awaited = claimId && !claim ? claiming : summary;
  // The customer is waited for but not required: if that lookup fails, the form still opens with
  // no customer chosen.
  if (!summary.data || !awaited.data || customer.isLoading) {
    return (
      <>
        <PageHeader title={t('repair.new')} back="/repair" />
        {awaited.error ? <ErrorAlert error={awaited.error} onRetry={awaited.refetch} /> : <LoadingBlock />}
      </>
    );
  }
  // The key remounts the form when the query string changes, so a draft begun for one claim or
  // customer is not carried over to another.
  return (
    <IntakeForm
      key={params.toString()}
      claim={claim}
      customer={customer.data ?? null}
      services={summary.data.services}
    />
  );
}
