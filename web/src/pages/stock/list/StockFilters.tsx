/*
 * Holds the stock list's filters and the bar that edits them. useStockListFilters reads them
 * through useAddressFilter and hands out a change function; the page passes both to StockFilters,
 * whose controls each send a patch with just their own fields. isFiltered tells the page whether
 * an empty result is due to the filters.
 */
import { ARTICLE_STATUSES } from '@mirvo/domain/footwear.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import type { StockListFilters } from '../api.ts';

/**
 * Each default but `page` is falsy, and isFiltered relies on that: a truthy default would make an
 * untouched list count as filtered.
 */
const NO_FILTERS: StockListFilters = { q: '', brand: '', cat: '', season: '', status: '', stock: false, page: 1 };

export function useStockListFilters() {
  const [filters, change] = useAddressFilter(NO_FILTERS, { status: ARTICLE_STATUSES });
  // A page of 0 or NaN becomes 1, so the query and the pager start from the first page.
  return [{ ...filters, page: filters.page || 1 }, change] as const;
}

/**
 * The page is left out because it is truthy even on an untouched list. Page 3 with all else empty
 * gives false; `stock: true` alone gives true.
 */
export const isFiltered = ({ page: _, ...filters }: StockListFilters) => Object.values(filters).some(Boolean);

interface Props {
  filters: StockListFilters;
  onChange: (patch: Partial<StockListFilters>) => void;
}

/**
 * An empty status is offered as the "selling" choice, not as "all", so it stands for a narrower
 * list than its empty value suggests. The season select is left out while there are no seasons to
 * choose from.
 */
export function StockFilters({ filters, onChange }: Props) {
  const t = useT();
  const { seasons } = useLookupMasters();
  return (
    <FilterBar>
      <SearchBox
        placeholder={t('stock.list.search')}
        value={filters.q}
        onChange={(q) => onChange({ q })}
        sx={{ minWidth: { lg: 276 } }}
      />
      <BrandCategoryFilter
        value={{ brandId: filters.brand, categoryId: filters.cat }}
        onChange={({ brandId, categoryId }) => onChange({ brand: brandId, cat: categoryId })}
      />
      {seasons.length > 0 && (
        <OptionSelect
          label={t('stock.season')}
          value={filters.season}
          onChange={(season) => onChange({ season })}
          options={withEmpty(t('stock.list.allSeasons'), toOptions(seasons, String))}
        />
      )}
      <OptionSelect
        label={t('stock.statusLabel')}
        value={filters.status}
        onChange={(status) => onChange({ status })}
        options={withEmpty(
          t('stock.list.selling'),
          toOptions(ARTICLE_STATUSES, (status) => t(`stock.status.${status}`)),
        )}
      />
      <SwitchField
        label={t('stock.list.inStockOnly')}
        value={filters.stock}
        onChange={(stock) => onChange({ stock })}
      />
    </FilterBar>
  );
}
