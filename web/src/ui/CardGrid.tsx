import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** Cards one, two or three abreast, by the room there is. Without cards it shows `empty`. */
export function CardGrid({ empty, children }: { empty: ReactNode; children: ReactNode[] }) {
  if (children.length === 0) return <Card sx={{ mb: 2 }}>{empty}</Card>;
  const gridTemplateColumns = {
    xs: 'minmax(0, 1fr)',
    sm: 'repeat(2, minmax(0, 1fr))',
    lg: 'repeat(3, minmax(0, 1fr))',
  };
  return <Box sx={{ display: 'grid', gridTemplateColumns, gap: 1.5, mb: 2 }}>{children}</Box>;
}

interface RecordCardProps {
  title: ReactNode;
  chip?: ReactNode;
  caption?: ReactNode;
  onClick: () => unknown;
  children?: ReactNode;
}

/** A card of a `CardGrid` that opens its record. */
export function RecordCard({ title, chip, caption, onClick, children }: RecordCardProps) {
  return (
    <Card sx={{ '&:hover, &:focus-within': { borderColor: 'secondary.main' } }}>
      <CardActionArea
        onClick={() => onClick()}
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
