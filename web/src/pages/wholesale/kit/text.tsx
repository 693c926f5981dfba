/*
 * Turns wholesale records into short names and sentences, and gives two layout pieces for headings
 * and wrapping rows. The text helpers return plain strings, so table cells and form labels can
 * share them.
 */
import type { LedgerNote, OpenBill } from '@mirvo/domain/api/wholesale/parties.ts';
import { OPENING_BILL } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { t } from '#platform/messages.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { colourLabel } from '#topics/footwear/labels.ts';

/**
 * Missing parts take their comma with them: a name without a city is just the name, and neither
 * gives an empty text.
 */
export const nameAndCity = (name: string | null | undefined, city: string | null | undefined) =>
  [name, city].filter(Boolean).join(', ');

/**
 * The plain text of the article column, whose `node` shows the article's name as well.
 */
export const articleAndColour = ({ articleNo, colour }: { articleNo: string; colour: string }) =>
  `${articleNo} ${colourLabel(colour)}`;

/** As receipts name the bills that they cleared. */
export const billName = (number: string) => (number === OPENING_BILL ? t('wholesale.openingBalance') : number);

/**
 * An opening balance is passed on as `OPENING_BILL` whatever its number, so `billName` puts the
 * words for it. Another bill without a number gets an empty name.
 */
export const openBillName = ({ opening, number }: Pick<OpenBill, 'opening' | 'number'>) =>
  billName(opening ? OPENING_BILL : (number ?? ''));

export const noteSentence = ({ noteCode, noteParams, note }: LedgerNote) =>
  composeActivityText('customerLedger', noteCode, noteParams, note);

export function Heading({ children }: { children: ReactNode }) {
  return (
    <Typography component="h2" sx={{ fontWeight: 700, mb: 1 }}>
      {children}
    </Typography>
  );
}

/** A row of controls or facts that wraps where room is short. */
export function Wrap({ spread, gap = 1, children }: { spread?: boolean; gap?: number; children: ReactNode }) {
  // With `spread` the first and last children go to the two ends of the row.
  const justifyContent = spread ? 'space-between' : undefined;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent, columnGap: gap, rowGap: 1.5 }}>
      {children}
    </Box>
  );
}
