import Alert, { type AlertColor } from '@mui/material/Alert';
import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';

interface Props {
  severity: AlertColor;
  to: string;
  children: ReactNode;
}

/** A banner that names a related record, with a button that opens it. */
export function LinkAlert({ severity, to, children }: Props) {
  const t = useT();
  const open = (
    <Button component={Link} to={to} color="inherit" size="small">
      {t('common.open')}
    </Button>
  );
  return (
    <Alert
      severity={severity}
      action={open}
      sx={{ mb: 2, alignItems: 'center' }}
      slotProps={{ action: { sx: { pt: 0 } } }}
    >
      {children}
    </Alert>
  );
}
