import Button, { type ButtonProps } from '@mui/material/Button';
import { type ReactNode, useState } from 'react';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import type { PostingOutcome } from './usePosting.ts';

interface Props<Result> extends PostingOutcome<Result>, Pick<ButtonProps, 'variant' | 'size'> {
  /** Whether the button shows. An open dialog outlives it, so that its answer can still be read. */
  offered: boolean;
  /** Of the button, and of the one that confirms. */
  label: string;
  title: ReactNode;
  body?: ReactNode;
  onConfirm: (reason: string) => Promise<Result>;
}

/** The red button that cancels a document, with the dialog that asks why. */
export function CancelForReason<Result>({ offered, label, variant, size, ...dialog }: Props<Result>) {
  const [asking, setAsking] = useState(false);
  return (
    <>
      {offered && (
        <Button color="error" variant={variant} size={size} onClick={() => setAsking(true)}>
          {label}
        </Button>
      )}
      <ConfirmDialog
        {...dialog}
        open={asking}
        danger
        requireReason
        confirmLabel={label}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
