import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { MoneyText } from '#ui/MoneyText.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';

interface Props {
  label: ReactNode;
  caption?: ReactNode;
  amount: number;
  bold?: boolean;
  /** A total, under a rule. */
  big?: boolean;
}

const BIG = { borderTop: 1, borderColor: 'divider', mt: 0.5, pt: 1 };

export function AmountRow({ label, caption, amount, bold, big }: Props) {
  return (
    <Box
      sx={{
        display: 'flex',
        alignItems: 'baseline',
        gap: 2,
        py: 0.5,
        fontWeight: bold || big ? 700 : undefined,
        ...(big && BIG),
      }}
    >
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <TwoLines main={label} sub={caption} />
      </Box>
      <MoneyText value={amount} size={big ? 20 : undefined} />
    </Box>
  );
}
