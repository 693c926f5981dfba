import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { ShowMore } from './ShowMore.tsx';
import { useShownPart } from './shownPart.ts';

interface GridProps {
  /** How many cards stand abreast from each width of the window on. */
  columns?: { sm?: number; md?: number; lg?: number; xl?: number };
  /** Shown when there are no cards. */
  empty?: ReactNode;
  /** For a list that can hold thousands of cards, which a phone cannot draw at once; or how many to begin with. */
  paged?: boolean | number;
  children: ReactNode[];
}

const CARDS_AT_A_TIME = 60;
const USUAL_COLUMNS = { sm: 2, lg: 3 };
const GRID = { display: 'grid', gap: 1.5, mb: 2, '&:last-child': { mb: 0 }, '& > section': { mb: 0 } };

/** Cards abreast, by the room there is. */
export function CardGrid({ columns = USUAL_COLUMNS, empty, paged, children }: GridProps) {
  const first = typeof paged === 'number' ? paged : CARDS_AT_A_TIME;
  const part = useShownPart(children.length, paged ? first : Infinity, CARDS_AT_A_TIME);
  if (children.length === 0) return empty && <Card sx={{ mb: 2 }}>{empty}</Card>;
  const gridTemplateColumns = Object.fromEntries(
    Object.entries({ xs: 1, ...columns }).map(([width, count]) => [width, `repeat(${count}, minmax(0, 1fr))`]),
  );
  return (
    <Box sx={{ ...GRID, gridTemplateColumns }}>
      {children.slice(0, part.shown)}
      <ShowMore part={part} />
    </Box>
  );
}

interface RecordCardProps {
  title: ReactNode;
  chip?: ReactNode;
  caption?: ReactNode;
  /** The record's page, or else what opens it in place. */
  to?: string;
  onClick?: () => unknown;
  children?: ReactNode;
}

/** A card of a `CardGrid` that opens its record. */
export function RecordCard({ title, chip, caption, to, onClick, children }: RecordCardProps) {
  return (
    <Card sx={{ '&:hover, &:focus-within': { borderColor: 'secondary.main' } }}>
      <CardActionArea
        {...(to ? { component: Link, to } : { onClick: () => onClick?.() })}
        sx={{
          height: '100%',
          p: 2,
          display: 'grid',
          gap: 0.5,
          alignContent: 'start',
          justifyContent: 'stretch',
          overflowWrap: 'anywhere',
        }}
      >
        <Box sx={{ display: 'flex', alignItems: 'start', justifyContent: 'space-between', gap: 1 }}>
          <Typography sx={{ fontWeight: 700 }}>{title}</Typography>
          {chip}
        </Box>
        {children}
        {caption && (
          <Typography variant="caption" color="textSecondary">
            {caption}
          </Typography>
        )}
      </CardActionArea>
    </Card>
  );
}
