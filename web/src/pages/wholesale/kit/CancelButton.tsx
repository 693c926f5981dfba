import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { WHOLESALE_AND_STOCK } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { DangerDialog } from './dialogs.tsx';

interface Props {
  of: 'bill' | 'order' | 'challan';
  number: string;
  onCancel: (reason: string) => Promise<unknown>;
}

/** Cancels a document for a reason; shown only to staff who may edit. */
export function CancelButton({ of, number, onCancel }: Props) {
  const t = useT();
  const { edit } = useWholesaleRights();
  const [asking, setAsking] = useState(false);
  if (!edit) return null;
  const label = t(`wholesale.${of}.cancel`);
  return (
    <>
      <Button color="error" onClick={() => setAsking(true)}>
        {label}
      </Button>
      <DangerDialog
        open={asking}
        requireReason
        title={t(`wholesale.${of}.cancelTitle`, { number })}
        body={t(`wholesale.${of}.cancelBody`)}
        confirmLabel={label}
        onConfirm={onCancel}
        success={t(`wholesale.${of}.cancelled`)}
        refresh={WHOLESALE_AND_STOCK}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
