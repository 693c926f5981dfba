import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useLayoutEffect, useRef } from 'react';
import { errorMessage, useT } from '#platform/messages.ts';
import { isFailedSave } from './failedSaves.ts';

interface Props {
  error: unknown;
  onRetry?: () => unknown;
  /** For a module that words its failures itself. */
  errorText?: (error: unknown) => string;
}

export function ErrorAlert({ error, onRetry, errorText = errorMessage }: Props) {
  const t = useT();
  const alert = useRef<HTMLDivElement>(null);
  // The button that was pressed may stand far from here, in a bar that stays on screen.
  useLayoutEffect(() => {
    if (isFailedSave(error)) alert.current?.scrollIntoView({ block: 'nearest' });
  }, [error]);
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
