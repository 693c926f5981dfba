import Box from '@mui/material/Box';
import { type ReactNode, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { AppDialog, type DialogFrameProps } from './AppDialog.tsx';
import { ErrorAlert } from './ErrorAlert.tsx';
import { LeaveButton } from './LeaveButton.tsx';
import { TotalButton } from './TotalButton.tsx';
import { type PostingOutcome, usePosting } from './usePosting.ts';

interface Props<Result> extends DialogFrameProps, PostingOutcome<Result> {
  /** Saves the form under the given idempotency id. The dialog closes when it succeeds and shows why when it fails. */
  onSubmit: (id: string) => Result | Promise<Result>;
  canSubmit?: boolean;
  /** What is owed is still being read. */
  pending?: boolean;
  submitLabel?: ReactNode;
  cancelLabel?: ReactNode;
  danger?: boolean;
  /** Stands at the left of the buttons: a total, or a further action. */
  footer?: ReactNode;
  /** What the dialog is about, where that is chosen in it. A failure goes when it is about something else. */
  about?: string;
  /** Shows a refused approval like any other failure. */
  reportRefusal?: boolean;
}

export function FormDialog<Result>({ open = true, ...props }: Props<Result>) {
  return open && <OpenFormDialog {...props} />;
}

function OpenFormDialog<Result>(props: Props<Result>) {
  const {
    onSubmit,
    canSubmit = true,
    pending = false,
    submitLabel,
    cancelLabel,
    danger,
    footer,
    about,
    reportRefusal,
    errorText,
    success,
    refresh,
    source,
    onSuccess,
    onClose,
    children,
    ...frame
  } = props;
  const t = useT();
  const posting = usePosting((_: void, id) => onSubmit(id), {
    inline: true,
    endsForm: true,
    reportRefusal,
    errorText,
    success,
    refresh,
    source,
    onSuccess: (result) => {
      onClose();
      onSuccess?.(result);
    },
  });

  const [failedAbout, setFailedAbout] = useState(about);
  if (about !== failedAbout) {
    setFailedAbout(about);
    posting.reset();
  }

  return (
    <AppDialog
      {...frame}
      onClose={() => posting.leave() && onClose()}
      onSubmit={() => canSubmit && void posting.run()}
      actions={
        <>
          {footer && <Box sx={{ flexGrow: 1 }}>{footer}</Box>}
          <LeaveButton posting={posting} onLeave={onClose}>
            {cancelLabel ?? t(danger ? 'common.keepIt' : 'common.cancel')}
          </LeaveButton>
          <TotalButton
            type="submit"
            color={danger ? 'error' : 'primary'}
            data-discards={danger}
            pending={pending}
            disabled={!canSubmit}
            loading={posting.busy}
          >
            {submitLabel ?? t('common.save')}
          </TotalButton>
        </>
      }
    >
      {children}
      {Boolean(posting.error) && (
        <Box sx={{ mb: -2 }}>
          <ErrorAlert error={posting.error} errorText={errorText} />
        </Box>
      )}
    </AppDialog>
  );
}
