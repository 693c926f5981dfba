/*
 * Edits a payment split over several modes, one row for each part. The caller owns the rows: a
 * change, an addition or a removal hands back a new array and leaves the old one as it was.
 */
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { PaymentRowFields } from '#topics/payments/PaymentRowFields.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { DeleteButton } from './fields.tsx';
import { newWholesalePaymentRow, type WholesalePaymentRow } from './paymentRows.ts';
import { Wrap } from './text.tsx';

/** A party's cheque goes through the cheque register instead. */
const USUAL_MODES: readonly PaymentMode[] = ['CASH', 'UPI', 'CARD', 'BANK'];
/**
 * The add button goes once this many rows are there.
 */
const MOST_ROWS = 4;

interface Props {
  value: WholesalePaymentRow[];
  onChange: (rows: WholesalePaymentRow[]) => void;
  modes?: readonly PaymentMode[];
  autoFocus?: boolean;
}

export function WholesalePaymentEditor({ value: rows, onChange, modes = USUAL_MODES, autoFocus }: Props) {
  const t = useT();
  // The mode for the next row: with CASH and CARD taken it is UPI, and once all are taken it is
  // the first again.
  const unused = modes.find((mode) => rows.every((row) => row.mode !== mode)) ?? modes[0];
  return (
    <Stack spacing={1.5}>
      {rows.map((row, index) => {
        // Spreads the old row first, so its `key` stays and React keeps the same inputs. The last
        // remaining row has no delete button, so deleting cannot empty the list.
        const change = (patch: Partial<WholesalePaymentRow>) => onChange(rows.with(index, { ...row, ...patch }));
        return (
          <Wrap key={row.key}>
            <PaymentRowFields modes={modes} autoFocus={autoFocus && index === 0} value={row} onChange={change} />
            {rows.length > 1 && <DeleteButton onClick={() => onChange(rows.toSpliced(index, 1))} />}
          </Wrap>
        );
      })}
      {rows.length < MOST_ROWS && (
        <div>
          <AddButton
            label={t('wholesale.pay.addMode')}
            size="small"
            onClick={() => onChange([...rows, newWholesalePaymentRow(unused)])}
          />
        </div>
      )}
    </Stack>
  );
}
