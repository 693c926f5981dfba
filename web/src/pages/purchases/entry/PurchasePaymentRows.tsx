/*
 * Edits the list of payments made to a supplier: one set of fields per row, a button that removes
 * it, and below them a button that adds a row and the running sum. The rows belong to the parent.
 * Each edit builds a new array and hands it to `onChange`, and the change shows once the parent
 * passes it back.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { PURCHASE_PAY_MODES } from '@mirvo/domain/suppliers.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { PaymentRowFields } from '#topics/payments/PaymentRowFields.tsx';
import { newPaymentRow, type PaymentRow, sumPayments } from '#topics/payments/paymentRows.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { IconAction } from '#ui/IconAction.tsx';

interface Props {
  rows: readonly PaymentRow[];
  /**
   * Gets the whole new list, not just the row that changed.
   */
  onChange: (rows: PaymentRow[]) => void;
  /** Fills the first row that is added, and colours a larger sum. It blocks nothing. */
  max?: number;
  /** Puts the cursor into the first amount. */
  autoFocus?: boolean;
}

/** Money paid to a supplier, in any number of modes. Send `cleanPaymentRows` of the rows. */
export function PurchasePaymentRows({ rows, onChange, max, autoFocus }: Props) {
  const t = useT();
  const paying = sumPayments(rows);
  // Lays the patch over the row at that place and passes the others on as they are.
  const change = (index: number, patch: Partial<PaymentRow>) =>
    onChange(rows.map((row, place) => (place === index ? { ...row, ...patch } : row)));
  // With a `max` of 50000 the first row starts at 50000 and a second one starts empty, as UPI. A
  // `max` of 0 or none leaves the first row empty as well. Once the rows have all been deleted,
  // the next one counts as the first again.
  const add = () => onChange([...rows, rows.length === 0 ? newPaymentRow(max || null) : newPaymentRow(null, 'UPI')]);

  // Rows are known by their place, for keys and edits alike. The sum appears only above 0 and
  // turns red only when it passes a given `max`; a sum equal to `max` keeps its colour.
  return (
    <Stack spacing={2}>
      {rows.map((row, index) => (
        <Box key={index} sx={{ display: 'flex', alignItems: 'flex-start', gap: 0.5 }}>
          <Box sx={{ flex: 1, minWidth: 0, display: 'flex', flexWrap: 'wrap', columnGap: 1, rowGap: 1.5 }}>
            <PaymentRowFields
              modes={PURCHASE_PAY_MODES}
              autoFocus={autoFocus && index === 0}
              value={row}
              onChange={(patch) => change(index, patch)}
            />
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
