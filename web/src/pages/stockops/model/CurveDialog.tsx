/*
 * Creates or edits a size curve: a name, an optional brand and category, and a weight per size.
 * The sizes on offer depend on the chosen scale, the category and the curve's own shares, and are
 * worked out on each render. Saving sends the weights of just those sizes.
 */
import type { SizeCurve } from '@mirvo/domain/api/stockops.ts';
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { CURVES, curvesQuery, saveCurve } from '../api.ts';
import { positiveSizes } from '../kit/runGrid.ts';
import { CurveTargetFields } from './CurveTargetFields.tsx';

/**
 * Stored shares are divided by 100 and rounded to whole weights, so 2500 shows as 25 and 1250 as
 * 13. The grid has a single row, named share, which the fields below rely on.
 */
function formOf(curve?: SizeCurve) {
  const grid: GridValue = {
    share: Object.fromEntries(Object.entries(curve?.shares ?? {}).map(([size, bp]) => [size, Math.round(bp / 100)])),
  };
  return { name: curve?.name ?? '', categoryId: curve?.categoryId ?? '', brandId: curve?.brandId ?? '', grid };
}

export function CurveDialog({ curve, onClose }: { curve?: SizeCurve; onClose: () => void }) {
  const t = useT();
  const { scales, scale, scaleLabel, category } = useLookupMasters();
  const form = useForm(() => ({ ...formOf(curve), scaleId: '' }));
  const { categoryId, brandId, scaleId, grid } = form.values;
  const name = form.values.name.trim();
  const picked = scale(scaleId);
  // A scale picked by hand wins, then the category's. The first scale of all is a fallback for new
  // curves only, so an existing curve without either shows just its own sizes.
  const inUse = picked ?? scale(category(categoryId)?.sizeScaleId) ?? (curve ? undefined : scales[0]);
  // One that was learnt may have half sizes, which the category's sizes lack.
  const own = Object.keys(picked ? {} : (curve?.shares ?? {})).filter((size) => !inUse?.sizes.includes(size));
  // Sizes are sorted again only if the curve adds some of its own, otherwise the scale's order
  // stands.
  const sizes =
    own.length > 0 ? [...(inUse?.sizes ?? []), ...own].toSorted(compareSizesChildFirst) : (inUse?.sizes ?? []);
  // Weights typed under another scale remain in the grid but are left out here, so switching back
  // brings them up again. A size without a weight counts as 0, and saving needs a total above 0.
  const shares = positiveSizes(Object.fromEntries(sizes.map((size) => [size, grid.share?.[size] ?? 0])));

  return (
    <FormDialog
      title={t(curve ? 'stockops.model.editCurve' : 'stockops.model.newCurve')}
      maxWidth="md"
      canSubmit={name !== '' && totalPairs(shares) > 0}
      onSubmit={() =>
        saveCurve({ id: curve?.id, name, categoryId: categoryId || null, brandId: brandId || null, shares })
      }
      source={
        curve && form.record(async () => formOf(stillThere(await readAgain(curvesQuery), ({ id }) => id === curve.id)))
      }
      refresh={[CURVES]}
      onClose={onClose}
    >
      <TextInput autoFocus={!curve} label={t('common.name')} maxLength={60} {...form.field('name')} />
      <CurveTargetFields value={form.values} onChange={form.set} />
      <OptionSelect
        label={t('stockops.model.sizeScale')}
        options={scales.map((one) => ({ value: one.id, label: scaleLabel(one) }))}
        {...form.field('scaleId')}
        value={inUse?.id}
      />
      <Hint>{t('stockops.model.weightsHelp')}</Hint>
      <SizeColourGrid
        sizes={sizes}
        rows={[{ key: 'share', label: t('stockops.model.weight') }]}
        dots={false}
        fillRow={false}
        {...form.field('grid')}
      />
    </FormDialog>
  );
}
