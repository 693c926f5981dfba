import Chip, { type ChipProps } from '@mui/material/Chip';

const FINGER_SIZED = { minHeight: 44, minWidth: 44, px: 0.5, borderRadius: 22, fontSize: 14 };

interface Props extends Pick<ChipProps, 'label' | 'icon' | 'disabled' | 'onClick'> {
  chosen: boolean;
}

/** One chip of `ChoiceChips` or `ToggleChips`. */
export function OptionChip({ chosen, ...chip }: Props) {
  return (
    <Chip
      {...chip}
      aria-pressed={chosen}
      variant={chosen ? 'filled' : 'outlined'}
      color={chosen ? 'primary' : 'default'}
      sx={{ ...FINGER_SIZED, bgcolor: chosen ? undefined : 'background.paper' }}
    />
  );
}
