import type { SizeScale } from '@mirvo/domain/api/masters.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Collapse from '@mui/material/Collapse';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { SizeGuideDialog } from '#topics/footwear/SizeGuideDialog.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { useForm } from '#ui/useForm.ts';
import { SizeButtons } from '../SizeButtons.tsx';
import { filtersInUse, FindFilters, NO_FIND_FILTERS } from './FindFilters.tsx';
import { FoundPairs } from './FoundPairs.tsx';

const TABS = ['MEN', 'WOMEN', 'KIDS', 'EU'] as const;
type Tab = (typeof TABS)[number];

/** The codes of the size scales that each tab offers. */
const SIZE_SYSTEMS_BY_GENDER: Record<Tab, string[]> = {
  MEN: ['MEN_UK'],
  WOMEN: ['WOMEN_UK'],
  KIDS: ['KIDS_INFANT', 'KIDS_CHILD', 'KIDS_YOUTH'],
  EU: ['EU_ADULT'],
};

function sizesOf(tab: Tab, scales: readonly SizeScale[]): string[] {
  return [
    ...new Set(SIZE_SYSTEMS_BY_GENDER[tab].flatMap((code) => scales.find((scale) => scale.code === code)?.sizes ?? [])),
  ];
}

export function StockFindPage() {
  const t = useT();
  const { scales, error, refetch } = useLookupMasters();
  const wanted = useForm<{ tab: Tab; tapped: string; typed: string; q: string }>({
    tab: 'MEN',
    tapped: '',
    typed: '',
    q: '',
  });
  const filters = useForm(NO_FIND_FILTERS);
  const [filtersOpen, setFiltersOpen] = useState(false);
  const [guideOpen, setGuideOpen] = useState(false);
  const { tab, tapped, typed, q } = wanted.values;
  const size = typed.trim() || tapped;
  const inUse = filtersInUse(filters.values);
  const { gender, maxMrp } = filters.values;

  return (
    <>
      <PageHeader
        title={t('stock.find.title')}
        back="/stock"
        actions={
          <Button variant="outlined" onClick={() => setGuideOpen(true)}>
            {t('footwear.guide.title')}
          </Button>
        }
      />
      <TabBar
        fullWidth
        value={tab}
        onChange={(chosen) => wanted.set({ tab: chosen, tapped: '', typed: '' })}
        options={toOptions(TABS, (name) => t(name === 'EU' ? 'stock.find.eu' : `footwear.guide.${name}`))}
      />
      {scales.length === 0 && <ErrorAlert error={error} onRetry={refetch} />}
      <Box sx={{ mb: 2 }}>
        <SizeButtons
          sizes={sizesOf(tab, scales)}
          chosen={[size]}
          onToggle={(chosen) => wanted.set({ tapped: chosen === size ? '' : chosen, typed: '' })}
        />
      </Box>
      <FilterBar>
        <CapitalsInput
          label={t('stock.find.otherSize')}
          maxLength={10}
          value={typed}
          onChange={(text) => wanted.set({ typed: text, tapped: '' })}
        />
        <SearchBox label={t('stock.find.search')} placeholder={t('stock.find.searchPh')} {...wanted.field('q')} />
        <Button
          variant={inUse > 0 ? 'contained' : 'outlined'}
          aria-expanded={filtersOpen}
          onClick={() => setFiltersOpen(!filtersOpen)}
        >
          {t('stock.find.filters')}
          {inUse > 0 && ` (${inUse})`}
        </Button>
      </FilterBar>
      <Collapse in={filtersOpen}>
        <FindFilters form={filters} />
      </Collapse>
      {size || q ? (
        <FoundPairs search={{ ...filters.values, size, q, gender: gender || undefined, maxMrp: maxMrp ?? undefined }} />
      ) : (
        <EmptyState title={t('stock.find.pickSize')} sub={t('stock.find.pickSizeHelp')} />
      )}
      {guideOpen && <SizeGuideDialog fit={tab === 'EU' ? 'MEN' : tab} onClose={() => setGuideOpen(false)} />}
    </>
  );
}
