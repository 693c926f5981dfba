/*
 * Shows the job's totals as a row of labelled figures. TOTALS sets which keys belong to a kind and
 * in what order, isShown drops those that are missing, barred by rights or not worth showing at
 * zero, and the rest are printed as rupees or counts. When no key is left, nothing is drawn.
 */
import type { ImportJob, ImportTotalKey } from '@mirvo/domain/api/imports.ts';
import type { ImportKind } from '@mirvo/domain/imports.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const TOTALS: Record<ImportKind, ImportTotalKey[]> = {
  ARTICLES: ['articles', 'existingArticles', 'variants', 'pairs', 'stockValue'],
  CUSTOMERS: ['customers', 'wholesale', 'udhaar', 'advance'],
  SUPPLIERS: ['suppliers', 'payable', 'advancePaid'],
};
/**
 * Keys named here are printed as rupees and the others as plain counts, so a new money total has
 * to be added here as well as to TOTALS.
 */
const IMPORT_MONEY_TOTALS: ImportTotalKey[] = ['stockValue', 'udhaar', 'advance', 'payable', 'advancePaid'];
/**
 * At 0 these are left out, while others stay: articles 0 is shown, existingArticles 0 is not.
 */
const HIDDEN_AT_ZERO: ImportTotalKey[] = ['existingArticles', 'advance', 'advancePaid'];

export function ImportTotalsChips({ job: { kind, totals } }: { job: ImportJob }) {
  const t = useT();
  const { special } = useCurrentStaffRights();
  const lines = useCurrentShopLines();

  // The order of the tests matters. The rights for stockValue are checked before the non-zero
  // test, which would otherwise show the amount to staff without them.
  function isShown(key: ImportTotalKey): boolean {
    if (totals[key] == null) return false;
    if (key === 'stockValue') return special('seeCost') && special('seeTotals');
    if (totals[key] !== 0) return true;
    // Reached at zero alone. A shop without wholesale is spared a wholesale count of 0, but a
    // count of 3 has already passed on the line above.
    return key === 'wholesale' ? lines?.wholesale !== false : !HIDDEN_AT_ZERO.includes(key);
  }

  const shown = TOTALS[kind].filter(isShown);
  if (shown.length === 0) return null;
  return (
    <Box component="dl" sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: 0, mb: 2 }}>
      {shown.map((key) => (
        <Box key={key} sx={{ px: 1.5, py: 0.75, borderRadius: 1, bgcolor: THEME_COLOURS.chipFill }}>
          <Typography component="dt" variant="caption" color="textSecondary">
            {t(`imports.totals.${key}`)}
          </Typography>
          <Typography component="dd" sx={{ ...TABULAR, fontWeight: 700 }}>
            {IMPORT_MONEY_TOTALS.includes(key) ? formatRupees(totals[key]) : formatCount(totals[key])}
          </Typography>
        </Box>
      ))}
    </Box>
  );
}
