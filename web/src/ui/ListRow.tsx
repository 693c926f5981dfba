import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { KeyboardEvent, ReactNode } from 'react';
import { Link } from 'react-router';
import { FOCUS_RING, TABULAR, WIDE_SCRIPT, WRAPPING_CHIP } from './theme.ts';
import { withWholeNumbers } from './wholeNumbers.tsx';

interface Props {
  title: ReactNode;
  sub?: ReactNode;
  chips?: ReactNode;
  right?: ReactNode;
  rightSub?: ReactNode;
  /** A photo or an icon before the texts. */
  leading?: ReactNode;
  tone?: 'error' | 'warning';
  /** Makes the row a link to this path. */
  to?: string;
  onClick?: () => unknown;
}

const ROW = {
  display: 'flex',
  alignItems: 'center',
  gap: 1.5,
  minHeight: 56,
  px: 2,
  py: 1.25,
  color: 'inherit',
  textDecoration: 'none',
  borderBottom: 1,
  borderColor: 'divider',
  '&:last-child': { borderBottom: 0 },
};
const ACTIVE_ROW = {
  cursor: 'pointer',
  '&:hover': { bgcolor: 'action.hover' },
  '&:focus-visible': { ...FOCUS_RING, outlineOffset: -2 },
};

const FIGURES = {
  maxWidth: '45%',
  [`&${WIDE_SCRIPT}`]: { maxWidth: '55%' },
  flexShrink: 0,
  textAlign: 'right',
  overflowWrap: 'anywhere',
  '& .MuiChip-root': WRAPPING_CHIP,
};

export function ListRow({ title, sub, chips, right, rightSub, leading, tone, to, onClick }: Props) {
  const sx = [
    ROW,
    Boolean(to || onClick) && ACTIVE_ROW,
    tone !== undefined && { borderLeft: 3, borderLeftColor: `${tone}.main`, pl: '13px' },
  ];
  const content = (
    <>
      {leading}
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography component="div" sx={{ fontWeight: 600, lineHeight: 1.35 }}>
          {withWholeNumbers(title)}
        </Typography>
        {sub && (
          <Typography component="div" variant="body2" color="textSecondary">
            {withWholeNumbers(sub)}
          </Typography>
        )}
        {chips && (
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5, mt: 0.5, '&:empty': { display: 'none' } }}>
            {chips}
          </Box>
        )}
      </Box>
      {(right != null || rightSub != null) && (
        <Box sx={FIGURES}>
          <Typography component="div" sx={{ ...TABULAR, fontWeight: 700 }}>
            {right}
          </Typography>
          <Typography component="div" variant="caption" color="textSecondary">
            {rightSub}
          </Typography>
        </Box>
      )}
    </>
  );
  if (to)
    return (
      <Box component={Link} to={to} sx={sx}>
        {content}
      </Box>
    );
  if (!onClick) return <Box sx={sx}>{content}</Box>;

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    onClick();
  };
  return (
    <Box role="button" tabIndex={0} onClick={() => onClick()} onKeyDown={onKeyDown} sx={sx}>
      {content}
    </Box>
  );
}
