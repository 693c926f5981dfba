/*
 * Collects articles, scanned or picked, and lets the user set how many labels each colour and size
 * gets. The tab's state holds little per article: its id, the copies if they were changed, and the
 * variant last scanned. Stock comes from one query per id, and on each render the two are joined
 * into cards, from which the print lines, the count and the preview follow. The cards write
 * changes back by id, and the print panel fetches the finished label entries when it asks for
 * them.
 */
import type { ArticleStock, VariantRecord } from '@mirvo/domain/api/articles.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { LabelEntry } from '@mirvo/domain/labelModel.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import Button from '@mui/material/Button';
import { useQueries, type UseQueryResult } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ArticleGridCard } from '../kit/ArticleGridCard.tsx';
import { gridOf, linesOfGrid, runGrid } from '../kit/runGrid.ts';
import { fetchLabelEntries } from './api.ts';
import { LabelPrintPanel } from './LabelPrintPanel.tsx';

/**
 * Stock below zero asks for no labels: a cell at -2 gives 0, a cell at 3 gives 3.
 */
const onePerPair = ({ rows }: ArticleStock) => gridOf(rows, (cell) => Math.max(0, cell.qty));

/**
 * A cell yields a sample if it is made, has a barcode and has copies other than zero. The tab
 * previews just the first one over all cards, so the order of cards, rows and cells decides which
 * label is seen.
 */
function samplesOf({ article, rows }: ArticleStock, copies: GridValue): LabelEntry[] {
  const { articleNo, name, cost } = article;
  return rows.flatMap(({ colour, cells }) =>
    cells.flatMap(({ made, barcode, size, mrp }) =>
      made && barcode && copies[colour]?.[size] ? { articleNo, name, cost, colour, size, mrp, barcode } : [],
    ),
  );
}

export function ArticleLabelsTab({ firstId }: { firstId: string | null }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // An article has one label for each pair in stock until its copies are changed.
  const [listed, setListed] = useState<{ id: string; copies?: GridValue; scanned?: VariantRecord }[]>(
    firstId ? [{ id: firstId }] : [],
  );
  const picker = useRef<HTMLInputElement>(null);
  // Also when the tab is opened again.
  useEffect(() => {
    // With a first article neither the picker nor that article's card takes the focus, as the
    // card's autoFocus below leaves out firstId too unless it was scanned.
    if (!firstId && !narrow) picker.current?.focus();
  }, [firstId, narrow]);
  const ids = listed.map(({ id }) => id);
  // Results come back in the order of the queries, so runs[index] belongs to listed[index].
  // Filtering ids before this call would break that pairing.
  const runs = useQueries({ queries: ids.map((id) => articleRunQuery(id)) });
  const cards = listed.flatMap(({ id, copies, scanned }, index) => {
    const run = runs[index];
    // Unchanged copies are worked out anew from the stock, so they follow a refetch, while changed
    // copies stay as they are. Before the stock has loaded the grid is empty and adds nothing to
    // the count.
    return run ? { id, run, scanned, copies: copies ?? (run.data ? onePerPair(run.data) : {}) } : [];
  });
  const items = cards.flatMap(({ id, copies }) => linesOfGrid(id, copies));

  return (
    <LabelPrintPanel
      kind="ARTICLE"
      count={sumOf(items, (item) => totalPairs(item.sizes))}
      sample={cards.flatMap(({ run, copies }) => (run.data ? samplesOf(run.data, copies) : []))[0]}
      getEntries={() => fetchLabelEntries({ kind: 'ARTICLE', items })}
    >
      <SectionCard>
        <ArticlePicker
          label={t('stockops.labels.addArticle')}
          inputRef={picker}
          exclude={ids}
          onPick={({ id }, scanned) => {
            const isListed = ids.includes(id);
            // A new article goes to the end, where its card takes the focus as the last one. A
            // scan of a listed article stores the new variant instead, which moves on to that
            // card's grid as autoFocus.
            if (!isListed) setListed([...listed, { id, scanned }]);
            else if (scanned) setListed(listed.map((one) => (one.id === id ? { ...one, scanned } : one)));
            // False just for an article that is already listed and was picked without a scan.
            return scanned !== undefined || !isListed;
          }}
        />
      </SectionCard>
      {cards.length === 0 && <EmptyState title={t('stockops.labels.pick')} sub={t('stockops.labels.pickHelp')} />}
      {cards.map(({ id, run, scanned, copies }) => (
        <LabelArticleCard
          key={id}
          run={run}
          autoFocus={scanned ?? (id !== firstId && id === ids.at(-1))}
          onEnd={() => picker.current?.focus()}
          value={copies}
          onChange={(changed) => setListed(listed.map((one) => (one.id === id ? { ...one, copies: changed } : one)))}
          onRemove={() => setListed(listed.filter((one) => one.id !== id))}
        />
      ))}
    </LabelPrintPanel>
  );
}

interface CardProps {
  run: UseQueryResult<ArticleStock>;
  /**
   * Either whether to take the focus at all, or the scanned variant to take it to.
   */
  autoFocus: boolean | VariantRecord;
  onEnd: () => void;
  value: GridValue;
  /**
   * An empty grid counts as a change: the tab falls back to the stock only while copies is
   * undefined, so a cleared card stays at zero.
   */
  onChange: (copies: GridValue) => void;
  onRemove: () => void;
}

function LabelArticleCard({ run, autoFocus, onEnd, value, onChange, onRemove }: CardProps) {
  const t = useT();
  return (
    <ArticleGridCard article={run.data?.article} onRemove={onRemove}>
      <Loaded query={run}>
        {(stock) => (
          <>
            <SizeColourGrid
              {...runGrid(stock.sizes, stock.rows)}
              hintLabel={t('stockops.labels.stockHint')}
              autoFocus={autoFocus}
              onEnd={onEnd}
              value={value}
              onChange={onChange}
            />
            <ButtonRow sx={{ mt: 1 }}>
              <Button onClick={() => onChange(onePerPair(stock))}>{t('stockops.labels.perPair')}</Button>
              <Button onClick={() => onChange(gridOf(stock.rows, () => 1))}>{t('stockops.labels.oneEach')}</Button>
              <Button onClick={() => onChange({})}>{t('stockops.labels.clear')}</Button>
            </ButtonRow>
          </>
        )}
      </Loaded>
    </ArticleGridCard>
  );
}
