import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import type { Form } from '#ui/useForm.ts';
import type { ArticleChoice } from './filters.ts';

export function ArticleChoiceBar({
  form,
  statuses,
}: {
  form: Form<ArticleChoice>;
  statuses: readonly ArticleStatus[];
}) {
  const t = useT();
  const { seasons } = useLookupMasters();
  return (
    <FilterBar>
      <BrandCategoryFilter value={form.values} onChange={form.set} />
      {seasons.length > 0 && (
        <OptionSelect
          label={t('stockops.bulk.kind.season')}
          options={withEmpty(t('common.all'), toOptions(seasons, String))}
          {...form.field('season')}
        />
      )}
      <OptionSelect
        label={t('common.status')}
        options={withEmpty(
          t('common.all'),
          toOptions(statuses, (status) => t(`stock.status.${status}`)),
        )}
        {...form.field('status')}
      />
    </FilterBar>
  );
}
