import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { AppDialog } from './AppDialog.tsx';

interface Props {
  title: string;
  /** The dialog offers next steps of its own, which outweigh Done. */
  hasNextSteps?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** Says that a document was saved, and what came of it. */
export function DoneDialog({ title, hasNextSteps, onClose, children }: Props) {
  const t = useT();
  return (
    <AppDialog
      compact
      maxWidth="xs"
      onClose={onClose}
      title={
        <>
          <CheckCircleIcon color="success" sx={{ mr: 1, verticalAlign: 'text-bottom' }} />
          {title}
        </>
      }
      actions={
        <Button variant={hasNextSteps ? 'text' : 'contained'} onClick={onClose}>
          {t('common.done')}
        </Button>
      }
    >
      {children}
    </AppDialog>
  );
}
