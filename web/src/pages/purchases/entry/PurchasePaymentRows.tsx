import { formatRupees } from '@mirvo/domain/money.ts';
import { PURCHASE_PAY_MODES } from '@mirvo/domain/suppliers.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { newPaymentRow, type PaymentRow, sumPayments } from '#payments/paymentRows.ts';
import { useT } from '#platform/messages.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';

interface Props {
  rows: readonly PaymentRow[];
  onChange: (rows: PaymentRow[]) => void;
  /** Fills the first row that is added, and colours a larger sum. It blocks nothing. */
  max?: number;
}

const FIELD = { flex: '1 1 110px', minWidth: 0 };

/** Money paid to a supplier, in any number of modes. Send `cleanPaymentRows` of the rows. */
export function PurchasePaymentRows({ rows, onChange, max }: Props) {
  const t = useT();
  const paying = sumPayments(rows);
  const change = (index: number, patch: Partial<PaymentRow>) =>
    onChange(rows.map((row, place) => (place === index ? { ...row, ...patch } : row)));
  const add = () => onChange([...rows, rows.length === 0 ? newPaymentRow(max || null) : newPaymentRow(null, 'UPI')]);

  return (
    <Stack spacing={2}>
      {rows.map((row, index) => (
        <Box key={index} sx={{ display: 'flex', alignItems: 'flex-start', gap: 0.5 }}>
          <Box sx={{ flex: 1, minWidth: 0, display: 'flex', flexWrap: 'wrap', columnGap: 1, rowGap: 1.5 }}>
            <OptionSelect
              label={t('common.paymentMode')}
              options={toOptions(PURCHASE_PAY_MODES, (mode) => t(`common.payModes.${mode}`))}
              value={row.mode}
              onChange={(mode) => change(index, { mode })}
              sx={FIELD}
            />
            <RupeeField
              label={t('common.amount')}
              value={row.amount}
              onChange={(amount) => change(index, { amount })}
              sx={FIELD}
            />
            {row.mode !== 'CASH' && (
              <TextInput
                label={t('common.reference')}
                maxLength={60}
                value={row.txnRef}
                onChange={(txnRef) => change(index, { txnRef })}
                sx={FIELD}
              />
            )}
          </Box>
          <IconAction
            label={t('common.delete')}
            icon={DeleteOutlinedIcon}
            onClick={() => onChange(rows.toSpliced(index, 1))}
          />
        </Box>
      ))}
      <Box
        sx={{
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'center',
          justifyContent: 'space-between',
          '&&': { mt: 0.5 },
        }}
      >
        <AddButton label={t('purchases.pay.addLine')} size="small" onClick={add} />
        {paying > 0 && (
          <Typography variant="subtitle2" color={max !== undefined && paying > max ? 'error' : undefined}>
            {t('purchases.pay.paying', { amount: formatRupees(paying) })}
          </Typography>
        )}
      </Box>
    </Stack>
  );
}
