import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { useT } from '#platform/messages.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { WIDE_SCRIPT } from '#ui/theme.ts';
import type { PaymentRow } from './paymentRows.ts';

type Typed = Pick<PaymentRow, 'mode' | 'amount' | 'txnRef'>;

interface Props {
  value: Typed;
  onChange: (patch: Partial<Typed>) => void;
  modes: readonly PaymentMode[];
  autoFocus?: boolean;
}

const FIELD = { flex: '1 1 110px', minWidth: 0 };
const MODE = { ...FIELD, [`&${WIDE_SCRIPT}`]: { flexBasis: 180 } };

/** The mode, amount and reference of one payment, to stand in a wrapping row. Cash has no reference. */
export function PaymentRowFields({ value, onChange, modes, autoFocus }: Props) {
  const t = useT();
  return (
    <>
      <OptionSelect
        amountNext
        label={t('common.paymentMode')}
        options={toOptions(modes, (mode) => t(`common.payModes.${mode}`))}
        value={value.mode}
        onChange={(mode) => onChange({ mode })}
        sx={MODE}
      />
      <RupeeField
        label={t('common.amount')}
        autoFocus={autoFocus}
        value={value.amount}
        onChange={(amount) => onChange({ amount })}
        sx={FIELD}
      />
      {value.mode !== 'CASH' && (
        <TextInput
          code="keep"
          label={t('common.reference')}
          maxLength={60}
          value={value.txnRef}
          onChange={(txnRef) => onChange({ txnRef })}
          sx={FIELD}
        />
      )}
    </>
  );
}
