/*
 * Shows the lines of business as tiles with checkboxes, in two columns where the screen is wide
 * enough. It keeps no state: a tick hands the parent a copy of the value with that one line
 * changed, and the parent's next value redraws the tiles. The last tick can be taken away too,
 * which only brings up a message, so the parent has to refuse such a value itself.
 */
import type { ShopLines } from '@mirvo/domain/api/shop.ts';
import { BUSINESS_LINES } from '@mirvo/domain/shopSettings.ts';
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { CHOICE_TILE } from '../ChoiceRow.tsx';

const TILE = {
  ...CHOICE_TILE,
  display: 'flex',
  alignItems: 'flex-start',
  gap: 0.25,
  p: 0.5,
  pr: 1.5,
  pb: 1.25,
  cursor: 'pointer',
};
/**
 * The empty hover replaces the one that TILE may carry, so a ticked tile keeps its fill under the
 * pointer.
 */
const TICKED = { ...TILE, borderColor: 'primary.main', bgcolor: THEME_COLOURS.chipFill, '&:hover': {} };

export function LineTiles({ value, onChange }: { value: ShopLines; onChange: (lines: ShopLines) => void }) {
  const t = useT();
  // Each tile is a label around its checkbox, so a press anywhere on it ticks the box.
  return (
    <Box component="fieldset" sx={{ border: 0, p: 0, minWidth: 0 }}>
      <Typography component="legend" sx={{ p: 0, fontWeight: 600 }}>
        {t('setup.linesTitle')}
      </Typography>
      <Typography variant="body2" color="textSecondary">
        {t('setup.linesHelp')}
      </Typography>
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '1fr 1fr' }, gap: 1, mt: 1.5 }}>
        {BUSINESS_LINES.map((line) => (
          <Box key={line} component="label" sx={value[line] ? TICKED : TILE}>
            <Checkbox checked={value[line]} onChange={(_, on) => onChange({ ...value, [line]: on })} />
            <Box component="span" sx={{ display: 'grid', pt: 1.1 }}>
              <Typography component="span" sx={{ fontWeight: 600 }}>
                {t(`setup.lines.${line}`)}
              </Typography>
              <Typography component="span" variant="body2" color="textSecondary">
                {t(`setup.linesSub.${line}`)}
              </Typography>
            </Box>
          </Box>
        ))}
      </Box>
      {!Object.values(value).includes(true) && (
        <Typography role="alert" variant="body2" sx={{ mt: 1, color: THEME_COLOURS.alert }}>
          {t('setup.linesNeedOne')}
        </Typography>
      )}
    </Box>
  );
}
