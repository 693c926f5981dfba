/*
 * Sets the cash expected by the books against the cash counted and puts the difference into words
 * and colour. The same figures serve a stored closing and a count in progress, and the difference
 * text is also used alone in the history list.
 */
import type { ClosedCount } from '@mirvo/domain/api/dayClose.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { TABULAR } from '#ui/theme.ts';

/**
 * The wording carries the sign, so the amount is made absolute: -50 reads as short by 50 in the
 * error colour, 50 as extra by 50 in the warning colour, and exactly 0 as a match.
 */
export function CashDifferenceText({ difference, size }: { difference: number; size?: number }) {
  const t = useT();
  const amount = formatRupees(Math.abs(difference));
  const [text, color] =
    difference < 0
      ? [t('dayclose.shortBy', { amount }), 'error.main']
      : difference > 0
        ? [t('dayclose.extraBy', { amount }), 'warning.main']
        : [t('dayclose.matches'), 'success.main'];
  return (
    <Box component="span" sx={{ ...TABULAR, fontWeight: 700, fontSize: size, color }}>
      {text}
    </Box>
  );
}

interface Props {
  /** A count that is being typed has no difference until something is entered. */
  count: Pick<ClosedCount, 'systemCash' | 'countedCash'> & { difference: number | null; note?: string | null };
}

/**
 * A null difference keeps its label without a value, whereas 0 is a real result and shows as a
 * match.
 */
export function CountFigures({ count: { systemCash, countedCash, difference, note } }: Props) {
  const t = useT();
  return (
    <Box sx={{ maxWidth: 460 }}>
      <DefinitionList
        figures
        rows={[
          [t('dayclose.expected'), <MoneyText key="books" value={systemCash} />],
          [t('dayclose.counted'), <MoneyText key="counted" value={countedCash} bold size={17} />],
          [
            t('dayclose.difference'),
            difference === null ? null : <CashDifferenceText difference={difference} size={17} />,
          ],
          note && [t('dayclose.note'), note],
        ]}
      />
    </Box>
  );
}
