import Typography from '@mui/material/Typography';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { stopTypist } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';
import { FormDialog } from './FormDialog.tsx';
import { TextInput } from './TextInput.tsx';
import type { PostingOutcome } from './usePosting.ts';

interface Props<Result> extends PostingOutcome<Result> {
  open?: boolean;
  title: ReactNode;
  body?: ReactNode;
  confirmLabel?: ReactNode;
  danger?: boolean;
  requireReason?: boolean;
  /** Gets the trimmed reason and an idempotency id. The dialog closes when it succeeds and shows why when it fails. */
  onConfirm: (reason: string, id: string) => Result | Promise<Result>;
  onClose: () => void;
}

export function ConfirmDialog<Result>({ open = true, ...props }: Props<Result>) {
  return open && <OpenConfirmDialog {...props} />;
}

function OpenConfirmDialog<Result>({ body, confirmLabel, requireReason, onConfirm, ...dialog }: Props<Result>) {
  const t = useT();
  const [reason, setReason] = useState('');
  // Nothing that was typed before confirms it.
  useLayoutEffect(() => {
    if (!requireReason) stopTypist();
  }, [requireReason]);
  return (
    <FormDialog
      {...dialog}
      compact
      reportRefusal
      maxWidth="xs"
      submitLabel={confirmLabel ?? t('common.confirm')}
      canSubmit={!requireReason || reason.trim() !== ''}
      onSubmit={(id) => onConfirm(reason.trim(), id)}
    >
      {body && <Typography component="div">{body}</Typography>}
      {requireReason && (
        <TextInput label={t('common.reason')} value={reason} onChange={setReason} multiline minRows={2} autoFocus />
      )}
    </FormDialog>
  );
}
