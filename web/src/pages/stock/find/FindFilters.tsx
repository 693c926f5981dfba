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

interface Filters {
  colour: string;
  brandId: string;
  categoryId: string;
  gender: Gender | '';
  /** Paise. */
  maxMrp: string;
}

export const NO_FIND_FILTERS: Filters = { colour: '', brandId: '', categoryId: '', gender: '', maxMrp: '' };

interface Props {
  filters: Filters;
  inUse: number;
  onChange: (patch: Partial<Filters>) => void;
}

export function FindFilters({ filters, inUse, onChange }: Props) {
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
        value={filters.colour}
        onChange={(colour) => onChange({ colour })}
      />
      <BrandCategoryFilter value={filters} onChange={onChange} />
      <OptionSelect
        label={t('stock.wizard.gender')}
        options={withEmpty(
          t('common.all'),
          toOptions(GENDERS, (gender) => t(`footwear.gender.${gender}`)),
        )}
        value={filters.gender}
        onChange={(gender) => onChange({ gender })}
      />
      <RupeeField
        label={t('stock.find.maxPrice')}
        value={filters.maxMrp ? Number(filters.maxMrp) : null}
        onChange={(maxMrp) => onChange({ maxMrp: maxMrp === null ? '' : String(maxMrp) })}
      />
      {inUse > 0 && <Button onClick={() => onChange(NO_FIND_FILTERS)}>{t('stock.find.clear')}</Button>}
    </FilterBar>
  );
}
