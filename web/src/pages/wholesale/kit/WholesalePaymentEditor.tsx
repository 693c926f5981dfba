import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { DeleteButton } from './fields.tsx';
import { newWholesalePaymentRow, type WholesalePaymentRow } from './paymentRows.ts';
import { Wrap } from './text.tsx';

/** A party's cheque goes through the cheque register instead. */
const USUAL_MODES: readonly PaymentMode[] = ['CASH', 'UPI', 'CARD', 'BANK'];
const MOST_ROWS = 4;
const FIELD = { flex: '1 1 110px' };

interface Props {
  value: WholesalePaymentRow[];
  onChange: (rows: WholesalePaymentRow[]) => void;
  modes?: readonly PaymentMode[];
  autoFocus?: boolean;
}

export function WholesalePaymentEditor({ value: rows, onChange, modes = USUAL_MODES, autoFocus }: Props) {
  const t = useT();
  const unused = modes.find((mode) => rows.every((row) => row.mode !== mode)) ?? modes[0];
  return (
    <Stack spacing={1.5}>
      {rows.map((row, index) => {
        const change = (patch: Partial<WholesalePaymentRow>) => onChange(rows.with(index, { ...row, ...patch }));
        return (
          <Wrap key={row.key}>
            <OptionSelect
              label={t('common.paymentMode')}
              options={toOptions(modes, (mode) => t(`common.payModes.${mode}`))}
              value={row.mode}
              onChange={(mode) => change({ mode })}
              sx={FIELD}
            />
            <RupeeField
              label={t('common.amount')}
              autoFocus={autoFocus && index === 0}
              value={row.amount}
              onChange={(amount) => change({ amount })}
              sx={FIELD}
            />
            {row.mode !== 'CASH' && (
              <TextInput
                label={t('common.reference')}
                maxLength={60}
                value={row.txnRef}
                onChange={(txnRef) => change({ txnRef })}
                sx={FIELD}
              />
            )}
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
