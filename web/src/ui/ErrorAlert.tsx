import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { errorMessage, useT } from '#platform/messages.ts';

export function ErrorAlert({ error, onRetry }: { error: unknown; onRetry?: () => unknown }) {
  const t = useT();
  if (!error) return null;
  return (
    <Alert
      severity="error"
      sx={{ mb: 2, alignItems: 'center' }}
      slotProps={{ action: { sx: { pt: 0 } } }}
      action={
        onRetry && (
          <Button color="inherit" size="small" onClick={() => onRetry()}>
            {t('common.retry')}
          </Button>
        )
      }
    >
      {errorMessage(error)}
    </Alert>
  );
}
