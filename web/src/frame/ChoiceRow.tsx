/*
 * Draws one choice as a single wide button with a badge, a title, a line below it and an arrow.
 * The styles of the tile and the badge are exported by themselves, so that other pickers can
 * match.
 */
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { THEME_COLOURS } from '#ui/theme.ts';

/**
 * Breaking anywhere lets a long name without spaces wrap instead of running out of the tile.
 */
export const CHOICE_TILE = {
  border: 1,
  borderColor: 'divider',
  borderRadius: 1,
  overflowWrap: 'anywhere',
  '&:hover': { borderColor: 'primary.main', bgcolor: 'action.hover' },
} as const;

export const CHOICE_BADGE = { bgcolor: THEME_COLOURS.chipFill, color: 'primary.main', fontWeight: 700 } as const;

interface Props {
  /**
   * Hidden from screen readers, so whatever it tells must also be in title or sub.
   */
  badge: ReactNode;
  title: string;
  sub: string;
  onClick: () => void;
}

/** A shop or a person to pick from a short list. */
export function ChoiceRow({ badge, title, sub, onClick }: Props) {
  return (
    <ButtonBase onClick={onClick} sx={{ ...CHOICE_TILE, minHeight: 60, px: 1.5, py: 1, gap: 1.5, textAlign: 'start' }}>
      <Avatar aria-hidden sx={CHOICE_BADGE}>
        {badge}
      </Avatar>
      <Box sx={{ flexGrow: 1 }}>
        <Typography sx={{ fontWeight: 600 }}>{title}</Typography>
        <Typography variant="body2" color="textSecondary">
          {sub}
        </Typography>
      </Box>
      <ChevronRightIcon color="action" />
    </ButtonBase>
  );
}
