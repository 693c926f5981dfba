import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { TABULAR } from './theme.ts';

interface Props {
  value: number | null | undefined;
  bold?: boolean;
  color?: string;
  size?: number | string;
  decimals?: 0 | 2;
}

export function MoneyText({ value, bold, color, size, decimals = 2 }: Props) {
  return (
    <Box
      component="span"
      sx={{ ...TABULAR, whiteSpace: 'nowrap', fontWeight: bold ? 700 : undefined, color, fontSize: size }}
    >
      {formatRupees(value, decimals)}
    </Box>
  );
}
