import type { ArticleKind } from '@mirvo/domain/masters.ts';
import Box from '@mui/material/Box';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';

interface BrandAndCategory {
  brandId?: string;
  categoryId?: string;
}

interface Props {
  value: BrandAndCategory;
  /** Gets the one field that changed; the empty text stands for all. */
  onChange: (patch: BrandAndCategory) => void;
  kind?: ArticleKind;
}

/** The two selects by themselves, for a form's `FieldGrid`. */
export function BrandCategoryFields({ value, onChange, kind }: Props) {
  const t = useT();
  const { brands, categories, categoryLabel } = useLookupMasters();
  const categoryOptions = categories
    .filter((category) => !kind || category.kind === kind)
    .map((category) => ({ value: category.id, label: categoryLabel(category) }));
  return (
    <>
      <OptionSelect
        label={t('footwear.brand')}
        value={value.brandId}
        onChange={(brandId) => onChange({ brandId })}
        options={withEmpty(t('footwear.allBrands'), namedOptions(brands))}
      />
      <OptionSelect
        label={t('footwear.category')}
        value={value.categoryId}
        onChange={(categoryId) => onChange({ categoryId })}
        options={withEmpty(t('footwear.allCategories'), categoryOptions)}
      />
    </>
  );
}

export function BrandCategoryFilter(props: Props) {
  return (
    <Box
      sx={{
        display: 'flex',
        gap: 1,
        flexGrow: 1,
        width: { xs: '100%', sm: 300 },
        maxWidth: { sm: 440 },
        '& > *': { minWidth: 130 },
      }}
    >
      <BrandCategoryFields {...props} />
    </Box>
  );
}
