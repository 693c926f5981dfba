/*
 * Holds the colours and small rules that the return reports share.
 */
import type { ReturnFigures } from '@mirvo/domain/api/creditNotes.ts';
import type { ReturnReason } from '@mirvo/domain/exchange.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import type { Fill } from './ShareBar.tsx';

/**
 * The record type demands a colour for every reason. Keep the backgrounds distinct, since ShareBar
 * uses them as React keys.
 */
export const RETURN_REASON_COLOURS: Record<ReturnReason, Fill> = {
  SIZE: { bgcolor: THEME_COLOURS.tan, color: THEME_COLOURS.text },
  COLOUR: { bgcolor: '#8FB8DE', color: '#12324F' },
  DEFECT: { bgcolor: '#E3A397', color: '#5A1A10' },
  CHANGED_MIND: { bgcolor: '#A9CFAB', color: '#173F1A' },
  OTHER: { bgcolor: '#CFC7BF', color: '#3A2F27' },
};

/** An article that keeps coming back for its size probably runs small or large. */
export const isSizeAlert = ({ pairs, sizeShareBp }: ReturnFigures): boolean => pairs >= 3 && sizeShareBp >= 5000;

/**
 * With nothing sold there is no rate to speak of, so a dash replaces a misleading percentage.
 */
export const returnRateText = ({
  soldPairs,
  returnRateBp,
}: Pick<ReturnFigures, 'soldPairs' | 'returnRateBp'>): string => (soldPairs > 0 ? formatPercent(returnRateBp) : '—');
