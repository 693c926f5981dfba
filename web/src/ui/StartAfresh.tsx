import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { ConfirmDialog } from './ConfirmDialog.tsx';

/** Clears a half-typed entry, which would else be there again whenever its page is opened. */
export function StartAfresh({ onConfirm }: { onConfirm: () => void }) {
  const t = useT();
  const [asking, setAsking] = useState(false);
  const label = t('common.afresh');
  return (
    <>
      <Button variant="outlined" onClick={() => setAsking(true)}>
        {label}
      </Button>
      {asking && (
        <ConfirmDialog
          danger
          title={label}
          body={t('common.afreshBody')}
          confirmLabel={label}
          onConfirm={onConfirm}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}
