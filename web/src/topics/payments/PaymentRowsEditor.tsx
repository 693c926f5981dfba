import { PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { BankAccountSelect } from './BankAccountSelect.tsx';
import { splitPayment, sumPayments, type PaymentRow } from './paymentRows.ts';
import { PaymentTotal } from './PaymentTotal.tsx';

interface Props {
  rows: readonly PaymentRow[];
  onChange: (rows: PaymentRow[]) => void;
  disabled?: boolean;
  /** For a form that shows the total elsewhere. */
  hideTotal?: boolean;
  /** Puts the cursor into the first amount. */
  autoFocus?: boolean;
}

/** Takes one amount in up to five modes. Send `cleanPaymentRows` of the rows. */
export function PaymentRowsEditor({ rows, onChange, disabled, hideTotal, autoFocus }: Props) {
  const t = useT();
  const isSplit = rows.length > 1;
  return (
    <Box>
      <Stack spacing={1.5} divider={<Divider sx={{ borderStyle: 'dashed' }} />}>
        {rows.map((row, index) => (
          <RowFields
            key={index}
            row={row}
            disabled={disabled}
            autoFocus={autoFocus && index === 0}
            onChange={(patch) => onChange(rows.with(index, { ...row, ...patch }))}
            onRemove={isSplit ? () => onChange(rows.toSpliced(index, 1)) : undefined}
          />
        ))}
      </Stack>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', mt: 1 }}>
        {rows.length < PAYMENT_MODES.length && (
          <AddButton
            size="small"
            label={t('money.addMode')}
            disabled={disabled}
            onClick={() => onChange(splitPayment(rows))}
          />
        )}
        {isSplit && !hideTotal && <PaymentTotal total={sumPayments(rows)} />}
      </Box>
    </Box>
  );
}

interface RowProps {
  row: PaymentRow;
  disabled?: boolean;
  autoFocus?: boolean;
  onChange: (patch: Partial<PaymentRow>) => void;
  onRemove?: () => void;
}

const LINE = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 1, rowGap: 1.5 };
const FIELD = { flex: '1 1 110px', minWidth: 0 };

function RowFields({ row, disabled, autoFocus, onChange, onRemove }: RowProps) {
  const t = useT();
  return (
    <Stack spacing={1.5}>
      <Box sx={LINE}>
        <OptionSelect
          amountNext
          label={t('money.payModeShort')}
          options={toOptions(PAYMENT_MODES, (mode) => t(`common.payModes.${mode}`))}
          value={row.mode}
          onChange={(mode) => onChange({ mode })}
          disabled={disabled}
          sx={FIELD}
        />
        <RupeeField
          autoFocus={autoFocus}
          label={t('common.amount')}
          value={row.amount}
          onChange={(amount) => onChange({ amount })}
          disabled={disabled}
          sx={FIELD}
        />
        {onRemove && (
          <IconButton aria-label={t('common.delete')} disabled={disabled} onClick={onRemove}>
            <DeleteOutlinedIcon />
          </IconButton>
        )}
      </Box>
      {row.mode !== 'CASH' && (
        <Box sx={LINE}>
          <TextInput
            code="keep"
            label={t('money.txnRef')}
            maxLength={60}
            value={row.txnRef}
            onChange={(txnRef) => onChange({ txnRef })}
            disabled={disabled}
            sx={FIELD}
          />
          <BankAccountSelect
            value={row.bankAccountId}
            onChange={(bankAccountId) => onChange({ bankAccountId })}
            disabled={disabled}
            sx={FIELD}
          />
        </Box>
      )}
    </Stack>
  );
}
