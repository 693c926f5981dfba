/*
 * Sets a number of pairs by minus and plus buttons or by typing. The number lives with the caller:
 * each press or edit sends up the new value, not a difference, and the buttons stop at 1 and at
 * max.
 */
import AddIcon from '@mui/icons-material/Add';
import RemoveIcon from '@mui/icons-material/Remove';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { TABULAR } from '#ui/theme.ts';

const STEP = { width: 44, height: 44, border: 1, borderColor: 'divider' };

/**
 * A cleared field is reported as 1, so the caller's quantity stays a number. With max at 3, plus
 * is disabled once value is 3; with value 1 and max 0, both buttons are disabled.
 */
export function PairStepper({ value, max, onChange }: { value: number; max: number; onChange: (qty: number) => void }) {
  const t = useT();
  return (
    <Box role="group" aria-label={t('common.pairs')} sx={{ display: 'flex', alignItems: 'center', flex: 'none' }}>
      <IconAction
        label={t('exchange.less')}
        icon={RemoveIcon}
        disabled={value <= 1}
        onClick={() => onChange(value - 1)}
        sx={STEP}
      />
      <IntegerField
        aria-label={t('common.pairs')}
        size="small"
        min={1}
        max={max}
        value={value}
        onChange={(typed) => onChange(typed ?? 1)}
        sx={{ width: 56, mx: 0.5, '& input': { ...TABULAR, px: 0.5, textAlign: 'center', fontWeight: 700 } }}
      />
      <IconAction
        label={t('exchange.more')}
        icon={AddIcon}
        disabled={value >= max}
        onClick={() => onChange(value + 1)}
        sx={STEP}
      />
    </Box>
  );
}
