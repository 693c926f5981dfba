/*
 * Takes the opening stock of one article at one location: pairs are typed into a grid, and only
 * the changed cells are posted. useStockCount holds the typed counts and the books they are
 * compared with, while this card adds the saving and the notice that follows it. The notice stays
 * until the counts are edited again.
 */
import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import CloseIcon from '@mui/icons-material/Close';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { type FormEvent, useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { labelsLinkForArticle } from '#topics/footwear/articles.ts';
import { stockKeys, useRefreshStock } from '#topics/footwear/refreshStock.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { setStock } from '../api.ts';
import { CountGrid, saveSizesLabel } from './CountGrid.tsx';
import { lowersBooks } from './stockCounts.ts';
import { type StockCount, useStockCount } from './useStockCount.ts';

interface Props {
  articleId: string;
  locationId: string | undefined;
  scanned?: VariantRecord;
  /**
   * Called after each successful save. The card stays open and shows its notice unless the parent
   * takes it away.
   */
  onSaved: () => void;
  onRemove: () => void;
}

interface SavedCount {
  pairs: number;
  /** Pairs were taken out too, so not all were added. */
  lowered: boolean;
}

export function OpeningStockCard({ articleId, locationId, scanned, onSaved, onRemove }: Props) {
  const t = useT();
  const refreshStock = useRefreshStock();
  const count = useStockCount(articleId, locationId);
  // Null until something is saved, and again after the next edit.
  const [saved, setSaved] = useState<SavedCount | null>(null);
  const article = count.query.data?.article;
  // Drives the request, the number on the button and whether it can be pressed, so the three
  // always agree.
  const cells = count.changedCells(true);

  // The stock is refreshed before the outcome is returned, so the notice appears after the new
  // figures have been asked for. count belongs to the render that created this function, so
  // lowered is judged against the books as they stood then.
  async function save() {
    const { pairs } = await setStock({ locationId, reason: 'OPENING', cells });
    await refreshStock(articleId);
    return { pairs: count.savedPairs(pairs), lowered: lowersBooks(count.maps, count.counts) };
  }
  const saving = usePosting(save, {
    inline: true,
    endsForm: true,
    source: count.source,
    refresh: stockKeys(articleId),
    onSuccess: (outcome) => {
      setSaved(outcome);
      onSaved();
    },
  });
  useKeepTyped(count.isBegun);

  // Without preventDefault the browser would submit the form itself and reload the page.
  function submit(event: FormEvent) {
    event.preventDefault();
    void saving.run();
  }

  // An edit takes the notice away, since it speaks of the counts as they were saved. The grid gets
  // this function in place of the count's own, which is why it comes after the spread in the count
  // prop below.
  function setCounts(...change: Parameters<StockCount['setCounts']>) {
    setSaved(null);
    count.setCounts(...change);
  }

  // The booked pairs are shown only if some cell is not 0; for a new article they would just be a
  // grid of zeros. A negative figure counts too.
  return (
    <SectionCard
      title={article ? joinParts(article.articleNo, article.name) : t('stock.article')}
      actions={
        <IconAction label={t('stock.opening.remove')} icon={CloseIcon} disabled={saving.busy} onClick={onRemove} />
      }
    >
      <Loaded query={count.query}>
        {(run) =>
          run.rows.length === 0 ? (
            <Hint>{t('stock.opening.noVariants')}</Hint>
          ) : (
            <Stack spacing={2}>
              <CountGrid
                run={run}
                count={{ ...count, setCounts }}
                withSets
                scanned={scanned}
                withBooks={run.rows.some((row) => row.cells.some((cell) => cell.qty !== 0))}
              />
              <Box component="form" onSubmit={submit} sx={{ display: 'flex', flexWrap: 'wrap', gap: 1.5 }}>
                {count.seesCost && <RupeeField label={t('stock.set.cost')} {...count.cost} sx={{ width: 230 }} />}
                <Button type="submit" variant="contained" disabled={cells.length === 0} loading={saving.busy}>
                  {saveSizesLabel(cells.length)}
                </Button>
              </Box>
              {/* Nothing that is pressed next may move from under the mouse. */}
              {saved && <SavedNotice articleId={articleId} {...saved} />}
              <ErrorAlert error={saving.error} />
            </Stack>
          )
        }
      </Loaded>
    </SectionCard>
  );
}

/**
 * When pairs were also taken out, the wording changes, because "added" would not be true of the
 * whole number.
 */
function SavedNotice({ articleId, pairs, lowered }: SavedCount & { articleId: string }) {
  const t = useT();
  // Without the right to labels this is false, which is turned into undefined below so that the
  // alert gets no action at all.
  const printLabels = useCurrentStaffRights().can('labels') && (
    <Button color="inherit" size="small" component={Link} to={labelsLinkForArticle(articleId)}>
      {t('stock.printLabels')}
    </Button>
  );
  return (
    <Alert
      severity="success"
      action={printLabels || undefined}
      sx={{ alignItems: 'center' }}
      slotProps={{ action: { sx: { pt: 0 } } }}
    >
      {t(lowered ? 'stock.set.done' : 'stock.opening.saved', { count: pairs })}
    </Alert>
  );
}
