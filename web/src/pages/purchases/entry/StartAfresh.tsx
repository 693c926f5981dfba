/*
 * Offers a button that throws away a begun entry after a confirmation. It draws nothing until the
 * entry is begun.
 */
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';

interface Props {
  kept: { isBegun: boolean; forget: () => void };
  onAfresh: () => void;
}

/** Clears a half-typed entry, which would else be there again whenever its page is opened. */
export function StartAfresh({ kept, onAfresh }: Props) {
  const t = useT();
  const [asking, setAsking] = useState(false);
  const label = t('purchases.entry.afresh');
  if (!kept.isBegun) return null;
  return (
    <>
      <Button variant="outlined" onClick={() => setAsking(true)}>
        {label}
      </Button>
      {asking && (
        <ConfirmDialog
          danger
          title={label}
          body={t('purchases.entry.afreshBody')}
          confirmLabel={label}
          onConfirm={() => {
            // Forget first, then start again. The `forget` of `useKeep` marks the current id as
            // ended, so that a later write, such as the one on leaving, does not keep the old
            // entry.
            kept.forget();
            onAfresh();
          }}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}
