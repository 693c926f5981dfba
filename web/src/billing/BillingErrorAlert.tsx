/*
 * Shows a billing failure as an error alert worded by billingErrorText, and draws nothing while
 * there is no error.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from './billingError.ts';

export function BillingErrorAlert({ error, onRetry }: { error: unknown; onRetry?: () => void }) {
  const t = useT();
  if (!error) return null;
  // Without onRetry this is undefined, and the alert gets no button.
  const retry = onRetry && (
    <Button color="inherit" size="small" onClick={onRetry}>
      {t('common.retry')}
    </Button>
  );
  return (
    <Alert severity="error" action={retry}>
      {billingErrorText(error)}
    </Alert>
  );
}
