/*
 * Builds the frame that dashboard cards share: a titled card that can be a link as a whole, the
 * large figure and the footnote that go inside it, and the grid that sets cards side by side. A
 * card makes its heading and body once, then puts them in either a link or a plain box, both with
 * the same layout. The grid picks its columns by screen width and hides itself when it holds
 * nothing.
 */
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import type SvgIcon from '@mui/material/SvgIcon';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

interface Props {
  title: string;
  icon?: typeof SvgIcon;
  action?: ReactNode;
  /** Makes the whole card a link to this path. */
  to?: string | false;
  /** The card that the eye should meet first. */
  leading?: boolean;
  children: ReactNode;
}

export const WARM_GROUND = `linear-gradient(150deg, #FBEBDA, ${THEME_COLOURS.white} 75%)`;

/**
 * Only cards with a link get these styles. The focus falls on the link inside the card, not on the
 * card itself, so focus-within is what shows the lift to keyboard users.
 */
export const LIFTS = {
  transition: 'border-color 0.15s, box-shadow 0.15s',
  '&:hover, &:focus-within': { borderColor: 'secondary.main', boxShadow: '0 4px 14px rgba(107, 62, 38, 0.1)' },
};

/**
 * The full height lets the link cover the whole card even when a taller neighbour has stretched
 * it.
 */
const BODY = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'stretch',
  justifyContent: 'flex-start',
  height: '100%',
  p: 2,
};

/**
 * Since `to` may be false, a caller can join a right and a path with &&. Without the right, the
 * card keeps its content but loses the link, the chevron and the lift.
 */
export function DashboardCard({ title, icon, action, to, leading, children }: Props) {
  const content = (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, minHeight: 34, mb: 1 }}>
        {icon && <IconTile icon={icon} size={30} />}
        <Typography
          component="h2"
          sx={{ flexGrow: 1, minWidth: 0, fontSize: 15, fontWeight: 600, lineHeight: 1.25, overflowWrap: 'anywhere' }}
        >
          {title}
        </Typography>
        {action}
        {to && <ChevronRightIcon fontSize="small" sx={{ mr: -0.5, color: 'text.secondary' }} />}
      </Box>
      {children}
    </>
  );
  return (
    <Card
      component="section"
      aria-label={title}
      sx={[{ minWidth: 0, backgroundImage: leading ? WARM_GROUND : undefined }, Boolean(to) && LIFTS]}
    >
      {to ? (
        <CardActionArea component={Link} to={to} sx={BODY}>
          {content}
        </CardActionArea>
      ) : (
        <Box sx={BODY}>{content}</Box>
      )}
    </Card>
  );
}

export function BigFigure({ color, size = 26, children }: { color?: string; size?: number; children: ReactNode }) {
  return (
    <Typography
      component="div"
      sx={{
        ...TABULAR,
        mb: 0.75,
        fontSize: size,
        fontWeight: 700,
        lineHeight: 1.2,
        letterSpacing: '-0.02em',
        color,
        overflowWrap: 'anywhere',
      }}
    >
      {children}
    </Typography>
  );
}

export function Footnote({ children }: { children: ReactNode }) {
  return <Hint>{children}</Hint>;
}

/** Cards that share a row equally on a large screen, stand two abreast on a small one and stack on a phone. */
export function CardRow({ children }: { children: ReactNode }) {
  // A minimum of 0 lets a column shrink below the width of its content. On a large screen auto-fit
  // drops empty tracks, so three cards take a third each.
  const gridTemplateColumns = {
    xs: 'minmax(0, 1fr)',
    sm: 'repeat(2, minmax(0, 1fr))',
    lg: 'repeat(auto-fit, minmax(200px, 1fr))',
  };
  // Of three cards in two columns the third is last and odd, so it fills its row; of four, none
  // does. An empty grid that stayed visible would still cost its parent grid a gap.
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns,
        gap: 2,
        '&:empty': { display: 'none' },
        '& > :last-child:nth-of-type(odd)': { gridColumn: { sm: 'span 2', lg: 'auto' } },
      }}
    >
      {children}
    </Box>
  );
}
