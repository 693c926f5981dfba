import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { errorMessage, useT } from '#platform/messages.ts';

interface Props {
  error: unknown;
  onRetry?: () => unknown;
  /** For a module that words its failures itself. */
  errorText?: (error: unknown) => string;
}

export function ErrorAlert({ error, onRetry, errorText = errorMessage }: Props) {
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
      {errorText(error)}
    </Alert>
  );
}
