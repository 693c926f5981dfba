import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import { useEffect, useEffectEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { BillCartItem, DiscountMode, LineChange } from '#topics/cart/cart.ts';
import type { BillPreviewLine } from '#topics/cart/pricing.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useForm } from '#ui/useForm.ts';

interface Props {
  item: BillCartItem | undefined;
  line: BillPreviewLine | undefined;
  /** The scan that brings the item is on its way. */
  awaited: boolean;
  billDiscount: number;
  startOn: 'line' | 'bill';
  onSave: (lineChange: LineChange | null, billDiscount: number) => void;
  onClose: () => void;
}

export function BillDiscountDialog({ item, line, awaited, billDiscount, startOn, onSave, onClose }: Props) {
  const t = useT();
  const form = useForm({ mode: item?.discMode ?? 'PCT', value: item?.discValue ?? null, onBill: billDiscount || null });
  const { mode, value, onBill } = form.values;
  // Whoever presses % or ₹ types the pair's figure next, also where that was chosen already.
  const [presses, setPresses] = useState(0);
  // What the line had already is there for whoever has typed nothing yet.
  const showGiven = useEffectEvent(() => {
    if (item && value === null) form.set({ mode: item.discMode, value: item.discValue });
  });
  useEffect(() => showGiven(), [item?.key]);
  const LineField = mode === 'PCT' ? PercentField : RupeeField;

  return (
    <FormDialog
      title={t('billing.discount.title')}
      maxWidth="xs"
      compact
      submitLabel={t('common.done')}
      onSubmit={() => onSave(item || awaited ? { discMode: mode, discValue: value || null } : null, onBill ?? 0)}
      onClose={onClose}
    >
      {(item || awaited) && (
        <>
          <Typography variant="body2">
            <strong>{item?.v.articleNo ?? '…'}</strong>
            {item && ' · '}
            {item &&
              joinParts(item.v.name, sizeLabel(item.v.size), formatRupees((line?.mrp ?? item.v.mrp) * item.qty, 0))}
          </Typography>
          <Box sx={{ display: 'flex', gap: 1, mb: 1 }}>
            <ToggleButtonGroup
              exclusive
              size="small"
              color="primary"
              value={mode}
              onChange={(_, other: DiscountMode | null) => {
                setPresses(presses + 1);
                if (other) form.set({ mode: other, value: null });
              }}
              sx={{ '& button': { width: 44, py: 0, fontSize: 16 } }}
            >
              <ToggleButton value="PCT" aria-label={t('billing.discount.percent')}>
                %
              </ToggleButton>
              <ToggleButton value="AMT" aria-label={t('billing.discount.rupees')}>
                ₹
              </ToggleButton>
            </ToggleButtonGroup>
            <LineField
              key={presses}
              label={t('billing.discount.line')}
              autoFocus={startOn === 'line' || presses > 0}
              max={mode === 'PCT' ? BP_SCALE : undefined}
              {...form.field('value')}
            />
          </Box>
        </>
      )}
      <RupeeField
        label={t('billing.discount.bill')}
        helperText={t('billing.discount.billHelp')}
        autoFocus={!(item || awaited) || startOn === 'bill'}
        {...form.field('onBill')}
      />
    </FormDialog>
  );
}
