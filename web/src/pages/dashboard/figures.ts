import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import type { FigureRow } from '#ui/FigureList.tsx';
import { wholeRupees } from '#ui/rupees.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

export const pairsText = (count: number) => t('dashboard.pairsN', { count, n: formatCount(count) });

/** Staff who may not see totals get pairs in place of money. */
export const salesOrPairs = ({ sales, pairs }: { sales?: number | null; pairs: number }) =>
  sales == null ? pairsText(pairs) : wholeRupees(sales);

export const alertUnlessZero = (figure: number | null | undefined) => (figure ? THEME_COLOURS.alert : undefined);

export const countRow = (label: string, count: number, color?: string): FigureRow => ({
  label,
  figure: formatCount(count),
  color,
});

/** Left out when the server did not send the amount. */
export const moneyRow = (label: string, paise: number | null | undefined, color?: string): FigureRow => ({
  label,
  figure: formatRupees(paise, 0),
  color,
  show: paise != null,
});
