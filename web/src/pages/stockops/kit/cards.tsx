/*
 * Building blocks for lists of items: an outlined card that can be a link, can carry a tick box,
 * or both, a heading with a right-hand column, and coloured bold text. ItemHead is meant to sit
 * among the children of a card, and none of them holds state.
 */
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Checkbox from '@mui/material/Checkbox';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { Hint } from '#ui/Hint.tsx';
import { FOCUS_RING, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { TONE_COLOURS, type Tone } from '#ui/tones.ts';

interface CardProps {
  /** Makes the card's content a link to this path. */
  to?: string;
  /** Gives the card a tick box. */
  choice?: { chosen: boolean; toggle: () => void } | false;
  children: ReactNode;
}

/**
 * The tick box sits beside the link and not inside it, so ticking does not navigate. The caller
 * owns the ticked state; the card only shows chosen, as a check and a tan border, and calls
 * toggle.
 */
export function ItemCard({ to, choice, children }: CardProps) {
  const t = useT();
  // Shared by the linked and the plain variant. The left padding goes when there is a tick box,
  // which already takes up space there, and minWidth 0 lets long content shrink within the flex
  // row.
  const content = { flex: 1, minWidth: 0, p: 1.5, pl: choice ? 0 : 1.5, color: 'inherit', textDecoration: 'none' };
  return (
    <Card
      variant="outlined"
      sx={{
        display: 'flex',
        alignItems: 'flex-start',
        ...(choice && choice.chosen && { borderColor: THEME_COLOURS.tan }),
      }}
    >
      {choice && (
        <Checkbox
          checked={choice.chosen}
          onChange={choice.toggle}
          slotProps={{ input: { 'aria-label': t('common.select') } }}
          sx={{ width: 44, height: 44, m: 0.25 }}
        />
      )}
      {to ? (
        <Box
          component={Link}
          to={to}
          sx={{
            ...content,
            alignSelf: 'stretch',
            '&:hover': { bgcolor: 'action.hover' },
            '&:focus-visible': { ...FOCUS_RING, outlineOffset: -2 },
          }}
        >
          {children}
        </Box>
      ) : (
        <Box sx={content}>{children}</Box>
      )}
    </Card>
  );
}

/** A bold title over its caption, with figures or buttons at the right. */
export function ItemHead({ title, sub, right }: { title: ReactNode; sub?: ReactNode; right?: ReactNode }) {
  // The right column may take at most 45% of the width and stacks its children at the right edge.
  // The title side can shrink and break long words, so an unbroken article name does not push the
  // figures out.
  return (
    <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 1.5 }}>
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography component="div" sx={{ fontWeight: 700, lineHeight: 1.35 }}>
          {title}
        </Typography>
        <Hint component="div">{sub}</Hint>
      </Box>
      <Typography
        component="div"
        variant="body2"
        sx={{
          ...TABULAR,
          display: 'grid',
          justifyItems: 'end',
          gap: 0.25,
          maxWidth: '45%',
          fontWeight: 700,
          textAlign: 'right',
        }}
      >
        {right}
      </Typography>
    </Box>
  );
}

/**
 * Without a tone the text is in the error colour.
 */
export function Toned({ tone = 'error', children }: { tone?: Tone; children: ReactNode }) {
  return <span style={{ color: TONE_COLOURS[tone].fg, fontWeight: 700 }}>{children}</span>;
}
