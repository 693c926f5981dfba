import type { ImportTotals } from '@mirvo/domain/api/imports.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import { useT } from '#platform/messages.ts';

/** Says which pairs of the file have to be entered by hand. */
export function PairsOfNoSize({ totals }: { totals?: ImportTotals | null }) {
  const t = useT();
  if (!totals?.pairsOfNoSize) return null;
  return (
    <Alert severity="warning" sx={{ mb: 2, textAlign: 'left' }}>
      {t('imports.preview.pairsOfNoSize', { pairs: formatCount(totals.pairsOfNoSize) })}
    </Alert>
  );
}
