/*
 * Sums up a finished import: what was added, the money balances brought in and the rows left out,
 * with links to the new records or to another import. The result's kind is turned into a key that
 * picks both the texts and the list to open.
 */
import type { ImportCommitResult } from '@mirvo/domain/api/imports.ts';
import { importKindKey } from '@mirvo/domain/imports.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { PairsOfNoSize } from './PairsOfNoSize.tsx';

/**
 * Where the main button leads, by import kind. A new kind needs an entry here.
 */
const LISTS = { articles: '/stock', customers: '/customers', suppliers: '/suppliers' };
/**
 * The order of the money rows. `as const` keeps the exact names, which are needed to index the
 * totals and to build the message keys.
 */
const BALANCES = ['udhaar', 'advance', 'payable', 'advancePaid'] as const;

export function ImportResultCard({ result, onAnother }: { result: ImportCommitResult; onAnother: () => void }) {
  const t = useT();
  const { created, pairs, totals, skippedErrorRows } = result;
  const kind = importKindKey(result.kind);
  // The first row is always there, with 0 if no count came. The others become false when their
  // figure is zero or missing. With 40 created, no pairs, an `udhaar` of 1500 and 2 skipped, three
  // rows hold figures: 40, 1500 and 2.
  const rows: DefinitionRow[] = [
    [t(`imports.result.added.${kind}`), formatCount(created ?? 0)],
    Boolean(pairs) && [t('imports.result.pairs'), formatCount(pairs)],
    ...BALANCES.map(
      (key): DefinitionRow => Boolean(totals?.[key]) && [t(`imports.totals.${key}`), formatRupees(totals?.[key])],
    ),
    Boolean(skippedErrorRows) && [t('imports.result.skipped'), formatCount(skippedErrorRows)],
  ];
  return (
    <Card sx={{ px: 2, py: 4, textAlign: 'center' }}>
      <CheckCircleIcon color="success" sx={{ fontSize: 64 }} />
      <Typography variant="h6" component="h2">
        {t('imports.result.title')}
      </Typography>
      <Box sx={{ maxWidth: 320, mx: 'auto', my: 2, textAlign: 'left' }}>
        <DefinitionList figures rows={rows} />
      </Box>
      <PairsOfNoSize totals={totals} />
      <Hint>{t('imports.result.undoHint')}</Hint>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: 1, mt: 2 }}>
        <Button variant="contained" component={Link} to={LISTS[kind]}>
          {t(`imports.result.open.${kind}`)}
        </Button>
        <Button variant="outlined" onClick={onAnother}>
          {t('imports.result.another')}
        </Button>
      </Box>
    </Card>
  );
}
