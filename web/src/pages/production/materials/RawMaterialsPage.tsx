/*
 * Lists the raw materials with counts, filters and a way to add a new one. The choice of view does
 * two jobs: "off" changes which list is requested, while "low" narrows the loaded list in the
 * browser, together with the search text and the kind. The total stock value comes from a second
 * query that runs only for users who may see costs. After a new material is saved, the user is
 * taken to its own page.
 */
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { MATERIAL_KINDS } from '@mirvo/domain/production.ts';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { materialKindName, milliQtyText, unitShortName } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { isPartOf } from '#ui/names.ts';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { materialListQuery, materialsValueQuery } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { materialLink } from '../kit/links.ts';
import { useProductionRights } from '../kit/rights.ts';
import { BuyMaterialButton } from './BuyMaterialButton.tsx';
import { MaterialDialog } from './MaterialDialog.tsx';

/**
 * Only the list query holds back the content below the header. The stock value may arrive later or
 * fail without hiding the list, and its card then has no figure to format.
 */
export function RawMaterialsPage() {
  const t = useT();
  const navigate = useNavigate();
  const { canCreate, canSeeProductionCost } = useProductionRights();
  // Of the three views "all" is the default. The "low" card and the chips both write this one
  // value, so they stay in step.
  const [view, setView] = useAddressChoice('view', ['all', 'low', 'off'], 'all');
  // Search text and kind live in one filter object, and each control hands over only the field it
  // changes.
  const [{ q, kind }, setFilter] = useAddressFilter({ q: '', kind: '' }, { kind: MATERIAL_KINDS });
  const [adding, setAdding] = useState(false);
  // "all" and "low" both pass false and so share one list; only "off" asks for another. Keeping
  // the previous data leaves the old rows on screen until the other list arrives, instead of
  // blanking the page at each switch.
  const list = useQuery({ ...materialListQuery(view === 'off'), placeholderData: keepPreviousData });
  // Without the cost right the request is never sent, and the card that would show it is left out
  // as well.
  const value = useQuery({ ...materialsValueQuery, enabled: canSeeProductionCost });

  // Built once because it appears both in the header and in the first-use message. Without the
  // create right it is false, which React renders as nothing.
  const addButton = canCreate && (
    <AddButton variant="contained" label={t('production.materials.add')} onClick={() => setAdding(true)} />
  );
  // A material must pass all three tests. With kind unset and view "low", a material that is not
  // low is dropped even if its name matches the search. There is no test for "off", since the
  // query has already picked that list. The search covers name and code.
  const matches = (material: RawMaterial) =>
    (!kind || material.kind === kind) &&
    (view !== 'low' || material.low) &&
    isPartOf(q, [material.name, material.code]);

  return (
    <>
      <PageHeader
        title={t('production.materials.title')}
        subtitle={t('production.materials.subtitle')}
        actions={
          <>
            {addButton}
            <BuyMaterialButton />
          </>
        }
      />
      <ProductionLoaded query={list}>
        {(materials) => {
          // Counted over the loaded list before the filters. With 40 materials of which 3 are low,
          // the card and the chip still say 3 when a search leaves a single row.
          const lowCount = materials.filter((material) => material.low).length;
          // For a list that is really empty, not for one emptied by filters. If 12 materials are
          // loaded and the search matches none, the list card says that nothing matches; with 0
          // loaded in "all" or "low" it shows this message and its add button. An empty "off" view
          // counts as no match too, because it does not mean that no material has been added.
          const firstUse = (
            <EmptyState
              title={t('production.materials.empty')}
              sub={t('production.materials.emptyHelp')}
              action={addButton}
            />
          );
          // Filtering happens in here, after loading, so typing in the search box sends no new
          // request for the list. The first card likewise counts the loaded materials, not the
          // rows left by the filters.
          return (
            <>
              <StatGrid>
                <StatCard label={t('production.materials.count')} value={materials.length} />
                <StatCard
                  label={t('production.materials.lowCount')}
                  value={lowCount}
                  tone={lowCount > 0 ? 'error' : 'default'}
                  onClick={() => setView('low')}
                />
                {canSeeProductionCost && (
                  <StatCard
                    label={t('production.materials.stockValue')}
                    value={formatRupees(value.data?.stockValue, 0)}
                    tone="accent"
                  />
                )}
              </StatGrid>
              <FilterBar>
                <SearchBox
                  placeholder={t('production.materials.search')}
                  delay={100}
                  value={q}
                  onChange={(text) => setFilter({ q: text })}
                />
                <OptionSelect
                  label={t('production.materials.kind')}
                  options={withEmpty<string>(t('common.all'), toOptions(MATERIAL_KINDS, materialKindName))}
                  value={kind}
                  onChange={(chosen) => setFilter({ kind: chosen })}
                />
                <FilterChips
                  dense
                  value={view}
                  onChange={setView}
                  options={[
                    { value: 'all', label: t('production.materials.showAll') },
                    { value: 'low', label: t('production.materials.showLow'), count: lowCount, tone: 'error' },
                    { value: 'off', label: t('production.materials.showOff') },
                  ]}
                />
              </FilterBar>
              <ListCard empty={materials.length > 0 || view === 'off' ? t('production.noMatch') : firstUse}>
                {materials.filter(matches).map((material) => (
                  <MaterialListRow key={material.id} material={material} />
                ))}
              </ListCard>
            </>
          );
        }}
      </ProductionLoaded>
      {adding && <MaterialDialog onSaved={({ id }) => navigate(materialLink(id))} onClose={() => setAdding(false)} />}
    </>
  );
}

/**
 * A material can be low and out of use at once, and then carries both chips, but only low colours
 * the row. For users with the cost right the second line on the right holds the average cost per
 * unit, with the stock value under it.
 */
function MaterialListRow({ material }: { material: RawMaterial }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { id, name, kind, code, unit, qtyMilli, avgCost, stockValue, low, active } = material;
  return (
    <ListRow
      to={materialLink(id)}
      tone={low ? 'error' : undefined}
      title={name}
      sub={joinParts(materialKindName(kind), code)}
      chips={
        <>
          {low && <ToneChip tone="error" label={t('production.materials.low')} />}
          {!active && <ToneChip label={t('production.materials.notInUse')} />}
        </>
      }
      right={milliQtyText(qtyMilli, unit)}
      rightSub={
        canSeeProductionCost && (
          <>
            {t('production.materials.avgShort', { rate: formatRupees(avgCost), unit: unitShortName(unit) })}
            <br />
            {formatRupees(stockValue, 0)}
          </>
        )
      }
    />
  );
}
