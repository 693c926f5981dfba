/*
 * Shows an error with the billing wording in place of the general one.
 */
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { billingErrorText } from './billingError.ts';

export function BillingErrorAlert({ error, onRetry }: { error: unknown; onRetry?: () => unknown }) {
  return <ErrorAlert error={error} onRetry={onRetry} errorText={billingErrorText} />;
}
