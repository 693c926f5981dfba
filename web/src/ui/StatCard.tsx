import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { TABULAR, THEME_COLOURS } from './theme.ts';
import type { Tone } from './tones.ts';

const VALUE_COLOURS: Partial<Record<Tone, string>> = {
  accent: THEME_COLOURS.brown,
  success: THEME_COLOURS.success,
  error: THEME_COLOURS.alert,
};

interface Props {
  label: ReactNode;
  value: ReactNode;
  sub?: ReactNode;
  tone?: Tone;
  icon?: ReactNode;
  onClick?: () => unknown;
}

export function StatCard({ label, value, sub, tone = 'default', icon, onClick }: Props) {
  const figure = (
    <Box sx={{ p: { xs: 1.5, sm: 2 }, height: '100%', overflowWrap: 'anywhere' }}>
      <Box
        sx={{ display: 'flex', alignItems: 'center', gap: 0.75, '& > svg': { color: 'primary.main', fontSize: 20 } }}
      >
        {icon}
        <Typography variant="body2" color="textSecondary">
          {label}
        </Typography>
      </Box>
      <Typography
        component="div"
        sx={{
          ...TABULAR,
          mt: 0.5,
          fontSize: { xs: 19, sm: 22 },
          fontWeight: 700,
          lineHeight: 1.25,
          color: VALUE_COLOURS[tone],
        }}
      >
        {value}
      </Typography>
      {sub && (
        <Typography variant="caption" component="div" color="textSecondary" sx={{ mt: 0.25 }}>
          {sub}
        </Typography>
      )}
    </Box>
  );
  if (!onClick) return <Card sx={{ height: '100%' }}>{figure}</Card>;
  return (
    <Card sx={{ height: '100%', '&:hover, &:focus-within': { borderColor: 'secondary.main' } }}>
      <CardActionArea onClick={() => onClick()} sx={{ height: '100%' }}>
        {figure}
      </CardActionArea>
    </Card>
  );
}
