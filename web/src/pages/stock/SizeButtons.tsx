/*
 * Shows sizes as a grid of toggle buttons. It keeps no state: a press only reports the size
 * through onToggle, and the caller answers with a new `chosen`.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';

interface Props {
  sizes: readonly string[];
  chosen: readonly string[];
  /** Chosen for good. */
  locked?: readonly string[];
  onToggle: (size: string) => void;
}

const GRID = { display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(64px, 1fr))', gap: 1 };
/**
 * A disabled button is normally greyed out; these colours keep a locked size looking chosen, only
 * fainter. The doubled `&&` makes the height win over other button styles.
 */
const BUTTON = {
  px: 0.5,
  fontSize: 17,
  '&&': { minHeight: 52 },
  '&.Mui-disabled': { color: 'primary.contrastText', bgcolor: 'primary.main', opacity: 0.6 },
};

export function SizeButtons({ sizes, chosen, locked = [], onToggle }: Props) {
  const t = useT();
  return (
    <Box role="group" aria-label={t('footwear.size')} sx={GRID}>
      {sizes.map((size) => {
        // Follows `chosen` alone, so a locked size must be listed there too to be announced as
        // pressed.
        const pressed = chosen.includes(size);
        return (
          <Button
            key={size}
            variant={pressed ? 'contained' : 'outlined'}
            aria-pressed={pressed}
            disabled={locked.includes(size)}
            onClick={() => onToggle(size)}
            sx={[BUTTON, !pressed && { bgcolor: 'background.paper' }]}
          >
            {size}
          </Button>
        );
      })}
    </Box>
  );
}
