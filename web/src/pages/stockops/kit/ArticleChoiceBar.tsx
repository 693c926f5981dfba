/*
 * Filter controls for brand, category, season and status, fully controlled by the caller: the bar
 * keeps no choice of its own and reports each change upwards. The season select is left out while
 * there are no seasons to offer.
 */
import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import type { ArticleChoice } from './filters.ts';

export function ArticleChoiceBar({
  value,
  onChange,
  statuses,
}: {
  /**
   * An empty string in a field means no restriction on it.
   */
  value: ArticleChoice;
  /**
   * Receives only the changed field, such as a season alone, so the caller must merge it into the
   * current choice and not replace it.
   */
  onChange: (patch: Partial<ArticleChoice>) => void;
  statuses: readonly ArticleStatus[];
}) {
  const t = useT();
  const { seasons } = useLookupMasters();
  return (
    <FilterBar>
      <BrandCategoryFilter value={value} onChange={onChange} />
      {seasons.length > 0 && (
        <OptionSelect
          label={t('stockops.bulk.kind.season')}
          options={withEmpty(t('common.all'), toOptions(seasons, String))}
          value={value.season}
          onChange={(season) => onChange({ season })}
        />
      )}
      <OptionSelect
        label={t('common.status')}
        options={withEmpty(
          t('common.all'),
          toOptions(statuses, (status) => t(`stock.status.${status}`)),
        )}
        value={value.status}
        onChange={(status) => onChange({ status })}
      />
    </FilterBar>
  );
}
