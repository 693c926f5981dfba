import type { BillHold } from '@mirvo/domain/api/sales.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import PauseIcon from '@mui/icons-material/PauseCircleOutlined';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, type UIEvent, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { formatTime } from '#ui/format.ts';
import { FOCUS_RING } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';

interface Props {
  bills: BillHold[];
  onResume: (id: string) => void;
  onDiscard: (id: string) => void;
}

/** The second click of a double click would meet the next bill, which has moved up by then. */
const isFirst = ({ detail }: UIEvent) => detail < 2;

/** A long name is cut, never the amount. */
const NAME = { overflow: 'hidden', textOverflow: 'ellipsis' };
const CHIP = {
  maxWidth: 260,
  bgcolor: TONE_COLOURS.warning.bg,
  color: TONE_COLOURS.warning.fg,
  fontWeight: 600,
  '& .MuiChip-label': { display: 'flex', whiteSpace: 'pre' },
};

export function HeldBillsStrip({ bills, onResume, onDiscard }: Props) {
  const t = useT();
  const strip = useRef<HTMLDivElement>(null);
  const [hasCursor, setHasCursor] = useState(false);
  if (bills.length === 0 && !hasCursor) return null;
  return (
    <Box
      ref={strip}
      role="group"
      // It takes the cursor of a chip that goes, and stays for as long as it has it: pressed once more, Delete would
      // remove a pair of the bill on the screen.
      tabIndex={-1}
      onFocus={({ target, currentTarget }) => setHasCursor(target === currentTarget)}
      onBlur={() => setHasCursor(false)}
      onKeyDown={(event: KeyboardEvent) => event.key === 'Delete' && event.preventDefault()}
      aria-label={t('billing.hold.title')}
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 1,
        // Room for a chip's focus ring.
        py: '3px',
        overflowX: 'auto',
        '& > *': { flexShrink: 0 },
        '&:focus-visible': FOCUS_RING,
      }}
    >
      <Typography variant="subtitle2" color="textSecondary">
        {t('billing.hold.title')}
      </Typography>
      {bills.map(({ id, label, customerName, createdAt, total }) => (
        <Chip
          key={id}
          icon={<PauseIcon color="inherit" fontSize="small" />}
          label={
            <>
              <Box component="span" sx={NAME}>
                {label || customerName || formatTime(createdAt)}
              </Box>
              {` · ${formatRupees(total, 0)}`}
            </>
          }
          onClick={(event) => isFirst(event) && onResume(id)}
          onDelete={(event: UIEvent) => {
            if (event.type === 'keyup') strip.current?.focus();
            if (isFirst(event)) onDiscard(id);
          }}
          sx={CHIP}
        />
      ))}
    </Box>
  );
}
