/*
 * Edits how many pairs of each size make up one set. A stored ratio holds just the sizes that have
 * pairs, so it is widened to its whole chart for editing and narrowed again for saving. In
 * between, sizes and pairs are two lists matched by position, and each change of sizes goes
 * through `withSizes` to keep them so. The sizes come from a chart or, when none is chosen, from a
 * list typed in the dialog.
 */
import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { masterLookups } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { atMost } from '#ui/atMost.ts';
import { digits } from '#ui/bindings.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { FOCUS_RING, THEME_COLOURS } from '#ui/theme.ts';
import { useForm } from '#ui/useForm.ts';
import { InUseRow, MasterEditorDialog, ScaleSelect, type EditorProps, masterNow } from './editorParts.tsx';
import { SizeListEditor } from './SizeListEditor.tsx';
import { filledSizes, openGrid, withSizes, type SetGrid } from './sizeLists.ts';

/**
 * With no chart chosen, a new ratio opens with the box for typing its own sizes; the grid appears
 * once there is a size.
 */
const NEW_RATIO: Omit<SetRatio, 'id'> = { name: '', sizeScaleId: null, sizes: [], pairs: [], active: true };

export function SetRatioEditor({ entry, masters, onClose }: EditorProps<SetRatio>) {
  const t = useT();
  const { scale } = masterLookups(masters);
  // A ratio with 2 pairs of size 7 on a chart of 5, 6, 7 opens as sizes 5, 6, 7 with pairs 0, 0,
  // 2. If no chart is found, the ratio's own sizes are all there is. The fresh copy read for
  // `source` passes through here too, so it has the same shape as the form's values.
  const opened = (ratio: SetRatio) => ({ ...ratio, ...openGrid(ratio, scale(ratio.sizeScaleId)?.sizes) });
  const { values, set, field, record } = useForm(entry ? opened(entry) : NEW_RATIO);

  // Saving needs at least one pair, and `filledSizes` must come after `values` in the draft to
  // replace the full grid. Choosing a chart keeps the pairs of sizes found in both lists and drops
  // the rest: 3 pairs of size 13 are gone after a move to a chart of 5, 6, 7. Choosing none keeps
  // the sizes on show as the ratio's own.
  return (
    <MasterEditorDialog
      kind="ratios"
      title={entry?.name ?? t('masters.ratio.add')}
      draft={{ ...values, ...filledSizes(values) }}
      valid={pairsPerSet(values) > 0}
      source={entry && record(async () => opened(await masterNow('ratios', entry.id)))}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label={t('masters.ratio.name')}
        helperText={t('masters.ratio.nameHelp')}
        maxLength={80}
        {...field('name')}
      />
      <ScaleSelect
        label={t('masters.ratio.scale')}
        noneLabel={t('masters.ratio.ownSizes')}
        masters={masters}
        value={values.sizeScaleId}
        onChange={(sizeScaleId) =>
          set({ sizeScaleId, ...withSizes(values, scale(sizeScaleId)?.sizes ?? values.sizes) })
        }
      />
      {!values.sizeScaleId && (
        <SizeListEditor value={values.sizes} onChange={(sizes) => set(withSizes(values, sizes))} />
      )}
      {values.sizes.length > 0 && <PairsGrid grid={values} onChange={(pairs) => set({ pairs })} />}
      <InUseRow {...field('active')} />
    </MasterEditorDialog>
  );
}

const COLUMN = {
  width: 58,
  overflow: 'hidden',
  border: 1,
  borderColor: 'divider',
  borderRadius: 1,
  '&:focus-within': FOCUS_RING,
};
const SIZE_HEAD = {
  py: 0.5,
  fontWeight: 700,
  textAlign: 'center',
  overflowWrap: 'anywhere',
  bgcolor: THEME_COLOURS.tableHead,
};

/**
 * `pairs` must be as long as `sizes`, since `with` throws for an index outside the list, and sizes
 * must differ because they serve as keys. A zero is shown as an empty box with its placeholder,
 * and a cleared box counts as 0 again.
 */
function PairsGrid({ grid, onChange }: { grid: SetGrid; onChange: (pairs: number[]) => void }) {
  const t = useT();
  return (
    <Stack sx={{ gap: 1 }}>
      <SettingsHint>{t('masters.ratio.gridHelp')}</SettingsHint>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
        {grid.sizes.map((size, index) => (
          <Box key={size} sx={COLUMN}>
            <Typography variant="body2" sx={SIZE_HEAD}>
              {size}
            </Typography>
            <InputBase
              placeholder="0"
              value={grid.pairs[index] || ''}
              onChange={({ target }) => onChange(grid.pairs.with(index, atMost(999, Number(digits()(target.value)))))}
              slotProps={{ input: { inputMode: 'numeric', 'aria-label': t('masters.ratio.pairsOf', { size }) } }}
              sx={{ height: 44, '& input': { textAlign: 'center' } }}
            />
          </Box>
        ))}
      </Box>
      <Typography sx={{ fontWeight: 700 }}>{t('masters.ratio.total', { count: pairsPerSet(grid) })}</Typography>
    </Stack>
  );
}
