/*
 * Renders the choice of a size scale and, once that yields sizes, a button for each size with
 * shortcuts for all and none. Changes pass through applySizeScale and toggleFormSize, which
 * receive the sizes of the stored article so that these survive. A stored article can therefore
 * gain sizes here but not lose the ones it has.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { Hint } from '#ui/Hint.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SizeButtons } from '../SizeButtons.tsx';
import { applySizeScale, toggleFormSize } from './picks.ts';
import type { ArticleEditor } from './useArticleEditor.ts';

export function SizesStep({ form, saved, sizeChoices }: ArticleEditor) {
  const t = useT();
  const masters = useLookupMasters();
  const { values } = form;
  // Empty for a new article. The button for no sizes sets exactly this list, so on a stored
  // article it goes back to the stored sizes and not to nothing.
  const savedSizes = saved?.sizes ?? [];

  function pickScale(id: string) {
    const scale = masters.scale(id);
    // An id without a scale in the masters leaves the form untouched.
    if (scale) form.set(applySizeScale(values, scale, savedSizes));
  }

  // Toggling a locked size does no harm even if a press gets through, because toggleFormSize then
  // returns the form unchanged.
  return (
    <SectionCard title={t('stock.wizard.steps.sizes')}>
      <Stack spacing={1.5}>
        <OptionSelect
          autoFocus={!values.sizeScaleId}
          label={t('stock.wizard.scale')}
          value={values.sizeScaleId}
          onChange={pickScale}
          options={masters.scales.map((scale) => ({ value: scale.id, label: masters.scaleLabel(scale) }))}
          sx={{ maxWidth: 420 }}
        />
        {sizeChoices.length > 0 && (
          <>
            <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center' }}>
              <Hint sx={{ flex: '1 1 160px' }}>{t('stock.wizard.tickSizes')}</Hint>
              <Button size="small" onClick={() => form.set({ sizes: sizeChoices })}>
                {t('stock.wizard.allSizes')}
              </Button>
              <Button size="small" onClick={() => form.set({ sizes: savedSizes })}>
                {t('stock.wizard.noSizes')}
              </Button>
            </Box>
            <SizeButtons
              sizes={sizeChoices}
              chosen={values.sizes}
              locked={savedSizes}
              onToggle={(size) => form.set(toggleFormSize(values, size, savedSizes))}
            />
            <Typography variant="subtitle2">{t('stock.wizard.sizesPicked', { count: values.sizes.length })}</Typography>
          </>
        )}
        {saved && <Hint variant="caption">{t('stock.wizard.growOnly')}</Hint>}
      </Stack>
    </SectionCard>
  );
}
