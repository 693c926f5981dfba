import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import type { BillPreviewLine } from '#cart/pricing.ts';
import { useT } from '#platform/messages.ts';

/** Offers the small discount that takes a pair down into the low GST slab. */
export function SlabHint({ line, onApply }: { line: BillPreviewLine; onApply: () => void }) {
  const t = useT();
  const rate = formatPercent(line.slabLowBp);
  return (
    <Alert
      severity="info"
      role="note"
      icon={false}
      square
      action={
        <Button size="small" color="inherit" onClick={onApply}>
          {t('billing.hint.apply')}
        </Button>
      }
      sx={{ alignItems: 'center', py: 0, pl: '14px', fontSize: 13, '& .MuiAlert-action': { pt: 0 } }}
    >
      {line.gapEdge
        ? t('billing.hint.gap', { price: formatRupees(line.gapEdge, 0), rate })
        : t('billing.hint.nudge', { extra: formatRupees(line.slabNudge, 0), rate })}
    </Alert>
  );
}
