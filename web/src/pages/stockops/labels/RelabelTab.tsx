/*
 * Lists the pairs that need a new price label, with old and new MRP, and lets the user change the
 * copies before printing. The query gives the entries and their suggested copies, and the user's
 * changes are kept apart and laid over them on each render. The resulting rows feed both the list
 * and the print panel, which gets them directly without another fetch.
 */
import type { LabelJobEntry } from '@mirvo/domain/api/labels.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { ShowMore } from '#ui/ShowMore.tsx';
import { useShownPart } from '#ui/shownPart.ts';
import { useForm } from '#ui/useForm.ts';
import { DigitCellInput } from '../kit/DigitCellInput.tsx';
import { NO_TARGET, type Target } from '../kit/filters.ts';
import { relabelQuery } from './api.ts';
import { LabelPrintPanel } from './LabelPrintPanel.tsx';

/**
 * Limits what is drawn, not what is printed: the count and the entries cover all rows, including
 * those behind the show more button.
 */
const ROWS_AT_A_TIME = 100;

/**
 * Entries without a variant id are told apart by article, colour and size together. The key serves
 * both React and the changed copies.
 */
const keyOf = ({ variantId, articleId, colour, size }: LabelJobEntry) => variantId ?? `${articleId}|${colour}|${size}`;

export function RelabelTab() {
  const t = useT();
  const filter = useForm(NO_TARGET);
  const list = useQuery(relabelQuery(filter.values));
  // Holds the changed numbers alone, by keyOf.
  const [copies, setCopies] = useState<Record<string, number>>({});
  // A typed 0 is kept, since ?? gives way only to a missing value: 3 suggested and 0 typed gives
  // 0.
  const rows = list.data?.map((entry) => ({ ...entry, copies: copies[keyOf(entry)] ?? entry.copies })) ?? [];
  const part = useShownPart(rows.length, ROWS_AT_A_TIME);
  // Rows at 0 leave the print but stay in the list, so their number can be raised again.
  const printable = rows.filter((entry) => entry.copies > 0);

  // Another filter brings another list, so changes made for the old one are dropped. The same
  // happens after a confirmed print.
  function changeFilter(patch: Partial<Target>) {
    filter.set(patch);
    setCopies({});
  }

  return (
    <LabelPrintPanel
      kind="RELABEL"
      count={sumOf(printable, (entry) => entry.copies)}
      sample={printable[0]}
      getEntries={() => printable}
      onPrinted={() => setCopies({})}
    >
      <Hint spaced>{t('stockops.labels.relabelHelp')}</Hint>
      <FilterBar>
        <BrandCategoryFilter value={filter.values} onChange={changeFilter} />
      </FilterBar>
      <Loaded query={list}>
        {() => (
          <ListCard
            empty={<EmptyState title={t('stockops.labels.noRelabel')} sub={t('stockops.labels.noRelabelHelp')} />}
          >
            {rows.slice(0, part.shown).map((entry) => (
              <ListRow
                key={keyOf(entry)}
                title={describePair(entry)}
                sub={
                  <>
                    {entry.name} · <s>{formatRupees(entry.oldMrp, 0)}</s> → <b>{formatRupees(entry.mrp, 0)}</b>
                  </>
                }
                right={
                  <DigitCellInput
                    label={t('stockops.labels.copies')}
                    max={999}
                    width={60}
                    value={entry.copies}
                    onChange={(count) => setCopies({ ...copies, [keyOf(entry)]: count })}
                  />
                }
              />
            ))}
            {rows.length > 0 && <ShowMore part={part} />}
          </ListCard>
        )}
      </Loaded>
    </LabelPrintPanel>
  );
}
