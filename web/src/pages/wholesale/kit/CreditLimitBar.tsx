/*
 * Shows how much of a credit limit is used, as a bar with the percentage and the limit below it.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

const NEARLY_USED = { percent: 80, colour: '#B26A00' };
const MOST_SHOWN = 999;

/**
 * 45000 of 50000 gives 90. Nothing owed gives 0 even with a zero limit; anything owed against a
 * zero limit cannot be divided and counts as 999.
 */
function percentUsed(outstanding: number, limit: number): number {
  if (outstanding <= 0) return 0;
  return limit > 0 ? Math.round((outstanding * 100) / limit) : MOST_SHOWN;
}

export function CreditLimitBar({ outstanding, limit }: { outstanding: number; limit: number | null | undefined }) {
  const t = useT();
  // Null and undefined mean no limit, whereas 0 is a real limit.
  if (limit == null)
    return (
      <Typography variant="caption" color="textSecondary">
        {t('wholesale.noLimit')}
      </Typography>
    );

  const percent = percentUsed(outstanding, limit);
  const over = percent > 100;
  // The warning colour starts at exactly 80; 100 is still within the limit.
  const withinLimit = percent >= NEARLY_USED.percent ? NEARLY_USED.colour : THEME_COLOURS.success;
  // The bar stops at 100 while the text goes on to 999, then reads "999+".
  return (
    <Box sx={{ minWidth: 96, mt: 0.75 }}>
      <LinearProgress
        variant="determinate"
        value={Math.min(100, percent)}
        aria-label={t('wholesale.limitUsed')}
        sx={{
          height: 8,
          borderRadius: 4,
          bgcolor: THEME_COLOURS.sizeOut.bg,
          '& > span': { bgcolor: over ? THEME_COLOURS.alert : withinLimit },
        }}
      />
      <Typography
        variant="caption"
        component="div"
        sx={over ? { color: THEME_COLOURS.alert, fontWeight: 700 } : { color: 'text.secondary' }}
      >
        {percent > MOST_SHOWN ? `${MOST_SHOWN}+` : percent}% · {formatRupees(limit, 0)}
      </Typography>
    </Box>
  );
}
