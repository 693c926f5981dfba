import { type Gender, GENDERS } from '@mirvo/domain/masters.ts';
import Button from '@mui/material/Button';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import type { Form } from '#ui/useForm.ts';

interface Filters {
  colour: string;
  brandId: string;
  categoryId: string;
  gender: Gender | '';
  maxMrp: number | null;
}

export const NO_FIND_FILTERS: Filters = { colour: '', brandId: '', categoryId: '', gender: '', maxMrp: null };

export const filtersInUse = (filters: Filters) => Object.values(filters).filter(Boolean).length;

export function FindFilters({ form }: { form: Form<Filters> }) {
  const t = useT();
  const colours = useLookupMasters().colours.map(({ name, hex }) => ({
    value: name,
    label: (
      <>
        <ColourDot hex={hex} />
        &ensp;{colourLabel(name)}
      </>
    ),
  }));
  return (
    <FilterBar>
      <OptionSelect
        label={t('footwear.colour')}
        options={withEmpty(t('stock.find.anyColour'), colours)}
        {...form.field('colour')}
      />
      <BrandCategoryFilter value={form.values} onChange={form.set} />
      <OptionSelect
        label={t('stock.wizard.gender')}
        options={withEmpty(
          t('common.all'),
          toOptions(GENDERS, (gender) => t(`footwear.gender.${gender}`)),
        )}
        {...form.field('gender')}
      />
      <RupeeField label={t('stock.find.maxPrice')} {...form.field('maxMrp')} />
      {filtersInUse(form.values) > 0 && <Button onClick={() => form.reset()}>{t('stock.find.clear')}</Button>}
    </FilterBar>
  );
}
