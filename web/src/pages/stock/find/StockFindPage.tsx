import type { SizeScale } from '@mirvo/domain/api/masters.ts';
import { type Gender, GENDERS } from '@mirvo/domain/masters.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Collapse from '@mui/material/Collapse';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { SizeGuideDialog } from '#topics/footwear/SizeGuideDialog.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { SizeButtons } from '../SizeButtons.tsx';
import { FindFilters, NO_FIND_FILTERS } from './FindFilters.tsx';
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

/** Whom a tab's sizes are not for. School shoes come in those of adults, too. */
const OTHERS: Record<Tab, Gender[]> = {
  MEN: ['WOMEN', 'GIRLS'],
  WOMEN: ['MEN', 'BOYS'],
  KIDS: ['MEN', 'WOMEN'],
  EU: [],
};

function sizesOf(tab: Tab, scales: readonly SizeScale[]): string[] {
  return [
    ...new Set(SIZE_SYSTEMS_BY_GENDER[tab].flatMap((code) => scales.find((scale) => scale.code === code)?.sizes ?? [])),
  ];
}

const NOTHING_WANTED = { tab: 'MEN' as Tab, tapped: '', typed: '', q: '', ...NO_FIND_FILTERS };

export function StockFindPage() {
  const t = useT();
  const { scales, error, refetch } = useLookupMasters();
  const [wanted, want] = useAddressFilter<typeof NOTHING_WANTED>(NOTHING_WANTED, { tab: TABS, gender: GENDERS });
  const { tab, tapped, typed, ...search } = wanted;
  const { q, gender, categoryId, maxMrp } = search;
  const inUse = Object.values({ ...search, q: '' }).filter(Boolean).length;
  const size = typed.trim() || tapped;
  // Whoever names more than a size has said whose shoes they want.
  const notFor = tapped && !q && !gender && !categoryId ? OTHERS[tab] : [];
  const [filtersOpen, setFiltersOpen] = useState(inUse > 0);
  const [guideOpen, setGuideOpen] = useState(false);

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
        onChange={(chosen) => want({ tab: chosen, tapped: '', typed: '' })}
        options={toOptions(TABS, (name) => t(name === 'EU' ? 'stock.find.eu' : `footwear.guide.${name}`))}
      />
      {scales.length === 0 && <ErrorAlert error={error} onRetry={refetch} />}
      <Box sx={{ mb: 2 }}>
        <SizeButtons
          sizes={sizesOf(tab, scales)}
          chosen={[size]}
          onToggle={(chosen) => want({ tapped: chosen === size ? '' : chosen, typed: '' })}
        />
      </Box>
      <FilterBar>
        <CapitalsInput
          label={t('stock.find.otherSize')}
          maxLength={10}
          value={typed}
          onChange={(text) => want({ typed: text, tapped: '' })}
        />
        <SearchBox
          label={t('stock.find.search')}
          placeholder={t('stock.find.searchPh')}
          value={q}
          onChange={(text) => want({ q: text })}
        />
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
        <FindFilters filters={wanted} inUse={inUse} onChange={want} />
      </Collapse>
      {size || q ? (
        <FoundPairs
          search={{ ...search, size, gender: gender || undefined, maxMrp: Number(maxMrp) || undefined }}
          notFor={notFor}
        />
      ) : (
        <EmptyState title={t('stock.find.pickSize')} sub={t('stock.find.pickSizeHelp')} />
      )}
      {guideOpen && <SizeGuideDialog fit={tab === 'EU' ? 'MEN' : tab} onClose={() => setGuideOpen(false)} />}
    </>
  );
}
