/*
 * Lists articles whose BIS details are incomplete and lets staff with edit rights fill them in one
 * by one. The filter form feeds the query, which brings both the rows and the counts above them.
 * Pressing the button on a row puts that row into state, which mounts the dialog. Saving there
 * refreshes the list, so an article that is now complete can drop out of it.
 */
import type { BisMissingRow } from '@mirvo/domain/api/stockops.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { BIS_MISSING, bisMissingQuery, saveIsiDetails } from '../api.ts';
import { Toned } from '../kit/cards.tsx';
import { NO_TARGET } from '../kit/filters.ts';
import { articleTitle } from '../kit/texts.ts';

/**
 * Reading the list needs no right of its own here; the edit right only decides whether rows get
 * their button.
 */
export function BisListTab() {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('stock', 'edit');
  // Starts with articles in stock only, and with no brand or category chosen.
  const filter = useForm({ ...NO_TARGET, inStock: true });
  // The switch shares a form with the other filters but is a separate argument of the query, so it
  // is split off; the rest is in the shape that BrandCategoryFilter takes.
  const { inStock, ...target } = filter.values;
  const list = useQuery(bisMissingQuery(target, inStock));
  // Holds the row itself and not its id, so an open dialog keeps its article even if a refresh
  // takes that row off the list. Null means closed.
  const [filling, setFilling] = useState<BisMissingRow | null>(null);

  // The first card is red as long as anything is missing in the filtered set. Under each title the
  // reasons are joined into one line, each translated by its own code. The dialog is mounted only
  // while a row is set, so each opening starts with fresh inputs.
  return (
    <>
      <Hint spaced>{t('stockops.bis.help')}</Hint>
      <FilterBar>
        <BrandCategoryFilter kind="FOOTWEAR" value={target} onChange={filter.set} />
        <SwitchField label={t('stockops.bis.inStockOnly')} {...filter.field('inStock')} />
      </FilterBar>
      <Loaded query={list}>
        {({ missing, total, pairs, rows }) => (
          <>
            <StatGrid>
              <StatCard
                label={t('stockops.bis.missing')}
                value={formatCount(missing)}
                sub={t('stockops.bis.ofTotal', { count: total })}
                tone={missing > 0 ? 'error' : 'success'}
              />
              <StatCard label={t('stockops.bis.pairs')} value={formatCount(pairs)} />
            </StatGrid>
            <ListCard empty={t('stockops.bis.none')}>
              {rows.map((row) => (
                <ListRow
                  key={row.articleId}
                  title={articleTitle(row)}
                  sub={
                    <>
                      <div>{joinParts(row.brand, pairsText(row.stockQty))}</div>
                      <Toned>{joinParts(...row.missing.map((reason) => t(`stockops.bis.miss.${reason}`)))}</Toned>
                    </>
                  }
                  right={
                    mayEdit && (
                      <Button variant="outlined" onClick={() => setFilling(row)}>
                        {t('stockops.bis.fill')}
                      </Button>
                    )
                  }
                />
              ))}
            </ListCard>
          </>
        )}
      </Loaded>
      {filling && <IsiDialog row={filling} onClose={() => setFilling(null)} />}
    </>
  );
}

/**
 * Reads the row into state once, on mounting. Were it kept mounted while the row changed, it would
 * still show the licence of the row before.
 */
function IsiDialog({ row, onClose }: { row: BisMissingRow; onClose: () => void }) {
  const t = useT();
  // Begins switched on for every row, so saving without touching it records the mark as present.
  const [isi, setIsi] = useState(true);
  // The input needs a string, so a missing licence becomes an empty one; on saving, blankToNull
  // turns a blank back into null.
  const [licence, setLicence] = useState(row.isiLicence ?? '');
  // A licence held by the brand is only mentioned in the helper text and never copied into the
  // field. After saving, the list and this one article are read again.
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={articleTitle(row)}
      onSubmit={() => saveIsiDetails(row.articleId, { isi, isiLicence: blankToNull(licence) })}
      refresh={[BIS_MISSING, ['article', row.articleId]]}
      onClose={onClose}
    >
      <SwitchField label={t('stockops.bis.isiMark')} value={isi} onChange={setIsi} />
      <CapitalsInput
        autoFocus
        label={t('stockops.bis.licence')}
        placeholder="CM/L-"
        maxLength={30}
        helperText={
          row.brandLicence ? t('stockops.bis.brandHas', { licence: row.brandLicence }) : t('stockops.bis.licenceHelp')
        }
        value={licence}
        onChange={setLicence}
      />
    </FormDialog>
  );
}
