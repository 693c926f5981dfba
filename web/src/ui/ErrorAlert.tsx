import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { errorMessage, useT } from '#platform/messages.ts';
import { useFailedSaveInView } from './failedSaves.ts';

interface Props {
  error: unknown;
  onRetry?: () => unknown;
  /** For a module that words its failures itself. */
  errorText?: (error: unknown) => string;
}

export function ErrorAlert({ error, onRetry, errorText = errorMessage }: Props) {
  const t = useT();
  const alert = useFailedSaveInView(error);
  if (!error) return null;
  return (
    <Alert
      ref={alert}
      severity="error"
      sx={{ mb: 2, alignItems: 'center', scrollMarginBlock: 80 }}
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
