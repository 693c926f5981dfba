/*
 * Draws a category and a brand dropdown over a target that the parent holds. Each choice goes up
 * as a patch with just the changed field, and nothing is stored here.
 */
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import type { Target } from '../kit/filters.ts';

export function CurveTargetFields({ value, onChange }: { value: Target; onChange: (patch: Partial<Target>) => void }) {
  const t = useT();
  const { brands, categories, categoryLabel } = useLookupMasters();
  // Categories of another kind are left out, so they can't be picked as a target here.
  const footwear = categories
    .filter((category) => category.kind === 'FOOTWEAR')
    .map((category) => ({ value: category.id, label: categoryLabel(category) }));
  // Both lists begin with an extra entry for all, so either field can be left open.
  return (
    <FieldGrid minWidth={140}>
      <OptionSelect
        label={t('common.category')}
        value={value.categoryId}
        onChange={(categoryId) => onChange({ categoryId })}
        options={withEmpty(t('common.all'), footwear)}
      />
      <OptionSelect
        label={t('common.brand')}
        value={value.brandId}
        onChange={(brandId) => onChange({ brandId })}
        options={withEmpty(t('common.all'), namedOptions(brands))}
      />
    </FieldGrid>
  );
}
