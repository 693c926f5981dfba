/*
 * Lets staff set the least and most pairs to keep per size of an article, with the size curves on
 * a second tab. Picking an article puts its card at the top of a list; each card loads its own
 * article, holds its own form and saves by itself. After a save the focus goes back to the picker
 * for the next article. The address decides the tab and the first article to open.
 */
import type { Article, ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { ModelStock } from '@mirvo/domain/api/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Hint } from '#ui/Hint.tsx';
import { KeptTab } from '#ui/KeptTab.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { useStoredForm } from '#ui/useStoredForm.ts';
import { REORDER, saveModelStock } from '../api.ts';
import { StockToolChips } from '../kit/StockToolChips.tsx';
import { articleTitle } from '../kit/texts.ts';
import { SizeCurvesTab } from './SizeCurvesTab.tsx';

export function ModelStockPage() {
  const t = useT();
  const [params, setParams] = useSearchParams();
  // Any value other than curves, or none, shows the article tab.
  const tab = params.get('tab') === 'curves' ? 'curves' : 'article';
  // Changing the tab replaces the whole query, so an article named in the address drops out of it.
  // The list of opened cards doesn't suffer, because it reads that id just once, as its first
  // state. Replacing the history entry keeps tab changes out of the back button's way.
  return (
    <>
      <PageHeader title={t('stockops.model.title')} subtitle={t('stockops.model.subtitle')} />
      <StockToolChips here="model" />
      <TabBar
        value={tab}
        onChange={(chosen) => setParams(chosen === 'curves' ? { tab: chosen } : {}, { replace: true })}
        options={[
          { value: 'article', label: t('stockops.model.tabArticle') },
          { value: 'curves', label: t('stockops.model.tabCurves') },
        ]}
      />
      <KeptTab shown={tab === 'article'}>
        <ArticleModelTab firstId={params.get('article')} />
      </KeptTab>
      {tab === 'curves' && <SizeCurvesTab />}
    </>
  );
}

function ArticleModelTab({ firstId }: { firstId: string | null }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const picker = useRef<HTMLInputElement>(null);
  /** The last one picked comes first. The others stay, with what was typed in them. */
  const [opened, setOpened] = useState<{ id: string; size?: string }[]>(firstId ? [{ id: firstId }] : []);
  // Narrow screens are left alone, since focusing a text field there tends to bring up the
  // keyboard over the page.
  const pickNext = () => !narrow && picker.current?.focus();
  // Also when the tab is opened again.
  const start = useEffectEvent(() => opened.length === 0 && pickNext());
  // The empty list keeps later picks from running this again, while the effect event still sees
  // the current cards. With a card already open the picker is not focused, as the first card gets
  // autoFocus instead.
  useEffect(() => void start(), []);
  // Picking an article that is already open moves it to the front without a second entry: with A,
  // B, C open, picking C gives C, A, B. The article id is the React key, so the moved card keeps
  // its state. The entry itself is a new object with the size of this pick, and only the first
  // entry is handed down as autoFocus.
  return (
    <>
      <SectionCard>
        <ArticlePicker
          kind="FOOTWEAR"
          inputRef={picker}
          onPick={({ id }, pair) => setOpened([{ id, size: pair?.size }, ...opened.filter((other) => other.id !== id)])}
        />
      </SectionCard>
      {opened.length === 0 && <EmptyState title={t('stockops.model.pick')} sub={t('stockops.model.pickHelp')} />}
      {opened.map((one) => (
        <ArticleModel key={one.id} articleId={one.id} autoFocus={one === opened[0] && one} onSaved={pickNext} />
      ))}
    </>
  );
}

/**
 * The card is mounted with a loaded article, so its form can take its first values straight from
 * the stock it is given.
 */
function ArticleModel({ articleId, ...card }: { articleId: string } & Omit<CardProps, keyof ArticleStock>) {
  const run = useQuery(articleRunQuery(articleId));
  return <Loaded query={run}>{(stock) => <ModelStockCard {...card} {...stock} />}</Loaded>;
}

/**
 * Turns the stored ranges, kept by size, into the grid's two rows, kept by side. Sizes 6 and 7
 * with only 7 stored as 2 to 4 give min {6: 0, 7: 2} and max {6: 0, 7: 4}; an article without
 * model stock gives zeros throughout.
 */
function gridOf({ sizes, modelStock }: Article): GridValue {
  const stored = (side: 'min' | 'max') =>
    Object.fromEntries(sizes.map((size) => [size, modelStock?.[size]?.[side] ?? 0]));
  return { min: stored('min'), max: stored('max') };
}

interface CardProps extends ArticleStock {
  /**
   * False for the cards further down; otherwise the picked entry, whose size may be missing.
   */
  autoFocus: false | { size?: string };
  onSaved: () => void;
}

function ModelStockCard({ article, sizeTotals, autoFocus, onSaved }: CardProps) {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('stock', 'edit');
  const queryClient = useQueryClient();
  const form = useStoredForm({ grid: gridOf(article) });
  const { grid } = form.values;
  // A size with 0 on both sides counts as not set and is left out of what is saved.
  const kept = article.sizes
    .map((size) => ({ size, min: grid.min?.[size] ?? 0, max: grid.max?.[size] ?? 0 }))
    .filter(({ min, max }) => min + max > 0);
  // A minimum with no maximum is caught too: 3 and 0 pass the filter above, and 3 is over 0. One
  // such size disables saving for the whole card.
  const wrong = kept.filter(({ min, max }) => min > max).map(({ size }) => sizeLabel(size));
  // With no size left this becomes null, the same value that the clear button sends, so emptying
  // the grid and saving equals clearing.
  const modelStock = kept.length > 0 ? Object.fromEntries(kept.map(({ size, ...range }) => [size, range])) : null;
  async function store(model: ModelStock | null) {
    await saveModelStock(article.id, model);
    // Awaited before the form settles, so that active queries under this article's key have been
    // fetched again by then.
    await queryClient.invalidateQueries({ queryKey: ['article', article.id] });
    form.settle();
  }
  // The source reads the article anew and passes it through gridOf, which gives it the same shape
  // as the form's own values.
  const save = usePosting(store, {
    inline: true,
    endsForm: true,
    source: form.record(async () => ({ grid: gridOf((await readAgain(articleRunQuery(article.id))).article) })),
    success: t('common.saved'),
    refresh: [REORDER],
    onSuccess: onSaved,
  });

  return (
    <SectionCard title={articleTitle(article)}>
      <Hint spaced>{t('stockops.model.perColour', { count: article.colours.length })}</Hint>
      <SizeColourGrid
        sizes={article.sizes}
        rows={[
          { key: 'min', label: t('stockops.model.min') },
          { key: 'max', label: t('stockops.model.max') },
        ]}
        hints={{ max: Object.fromEntries(sizeTotals.map(({ size, qty }) => [size, qty])) }}
        hintLabel={t('stockops.model.stockHint')}
        dots={false}
        noTotals
        readOnly={!mayEdit}
        autoFocus={autoFocus}
        value={grid}
        onChange={form.field('grid').onChange}
      />
      {wrong.length > 0 && (
        <Alert severity="warning" sx={{ my: 1 }}>
          {t('stockops.model.minOverMax', { sizes: wrong.join(', ') })}
        </Alert>
      )}
      <ErrorAlert error={save.error} />
      {mayEdit && (
        <ButtonRow sx={{ mt: 1 }}>
          <Button
            variant="contained"
            disabled={wrong.length > 0}
            loading={save.busy}
            onClick={() => save.run(modelStock)}
          >
            {t('common.save')}
          </Button>
          {article.modelStock && (
            <Button color="error" disabled={save.busy} onClick={() => save.run(null)}>
              {t('stockops.model.clear')}
            </Button>
          )}
        </ButtonRow>
      )}
    </SectionCard>
  );
}
