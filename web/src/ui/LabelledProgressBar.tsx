import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useId, type ReactNode } from 'react';
import { TABULAR, THEME_COLOURS } from './theme.ts';

interface Props {
  value: number;
  total: number;
  label?: ReactNode;
  right?: string;
  /** Names a bar that shows no label. */
  'aria-label'?: string;
}

export function LabelledProgressBar({ value, total, label, right, 'aria-label': name }: Props) {
  const lineId = useId();
  const percent = total > 0 ? Math.min(100, Math.round((value / total) * 100)) : Number(value > 0) * 100;
  const hasLine = Boolean(label || right);
  return (
    <Box sx={{ minWidth: 0 }}>
      {hasLine && (
        <Typography
          id={lineId}
          component="div"
          variant="body2"
          sx={{ display: 'flex', justifyContent: 'space-between', gap: 1, mb: 0.5 }}
        >
          <span style={{ overflowWrap: 'anywhere' }}>{label}</span>
          <b style={{ ...TABULAR, whiteSpace: 'nowrap' }}>{right}</b>
        </Typography>
      )}
      <LinearProgress
        variant="determinate"
        value={percent}
        aria-label={name}
        aria-labelledby={hasLine ? lineId : undefined}
        sx={{
          height: 8,
          borderRadius: '4px',
          bgcolor: THEME_COLOURS.sizeOut.bg,
          '& .MuiLinearProgress-bar': { bgcolor: percent === 100 ? THEME_COLOURS.success : THEME_COLOURS.tan },
        }}
      />
    </Box>
  );
}
