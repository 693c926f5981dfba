/*
 * Builds a list of carton labels, where a row is an article in one colour, packed by one set
 * ratio, with a number of copies. Picking an article adds a row with default choices, and the
 * fields in its card send patches that replace the row. The rows that can be printed are derived
 * on each render and feed the count, the preview and the request for label entries.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Alert from '@mui/material/Alert';
import { useEffect, useRef, useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { randomUuid } from '#platform/uuid.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ArticleGridCard } from '../kit/ArticleGridCard.tsx';
import { fetchLabelEntries } from './api.ts';
import { LabelPrintPanel } from './LabelPrintPanel.tsx';

interface CartonRow {
  /**
   * Made at random rather than taken from the article, because the same article may be added
   * twice, for instance once per colour.
   */
  key: string;
  article: Article;
  /**
   * Empty if the article has no colours. It is then sent as undefined.
   */
  colour: string;
  /**
   * Empty if no set was found for the article, which keeps the row out of the print.
   */
  setRatioId: string;
  copies: number;
}

export function CartonLabelsTab() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { ratio, ratiosFor } = useLookupMasters();
  const [rows, setRows] = useState<CartonRow[]>([]);
  const picker = useRef<HTMLInputElement>(null);
  // Also when the tab is opened again.
  useEffect(() => {
    if (!narrow) picker.current?.focus();
  }, [narrow]);
  // A row with 0 copies or no set stays on screen but is neither counted nor sent.
  const printable = rows.filter((row) => row.copies > 0 && row.setRatioId);
  const items = printable.map(({ article, colour, setRatioId, copies }) => ({
    articleId: article.id,
    colour: colour || undefined,
    setRatioId,
    copies,
  }));

  // The first printable row whose set is known becomes the preview. A carton has no single size,
  // so size is blank and the article number serves as the barcode. With no such row the sample is
  // undefined.
  const [sample] = printable.flatMap(({ article: { articleNo, name, mrp }, colour, setRatioId }) => {
    const set = ratio(setRatioId);
    return set
      ? { articleNo, name, colour, size: '', mrp, barcode: articleNo, carton: { ...set, totalPairs: pairsPerSet(set) } }
      : [];
  });

  function add(article: Article) {
    // The article's own set comes first, then the first one for its size scale, then blank.
    const setRatioId = article.setRatioId ?? ratiosFor(article.sizeScaleId)[0]?.id ?? '';
    setRows([...rows, { key: randomUuid(), article, colour: article.colours[0]?.name ?? '', setRatioId, copies: 1 }]);
  }

  return (
    <LabelPrintPanel
      kind="CARTON"
      count={sumOf(items, (item) => item.copies)}
      sample={sample}
      getEntries={() => fetchLabelEntries({ kind: 'CARTON', items })}
    >
      <Hint spaced>{t('stockops.labels.cartonHelp')}</Hint>
      <SectionCard>
        <ArticlePicker inputRef={picker} label={t('stockops.labels.addArticle')} kind="FOOTWEAR" onPick={add} />
      </SectionCard>
      {rows.length === 0 && <EmptyState title={t('stockops.labels.pickCarton')} />}
      {rows.map((row) => (
        <ArticleGridCard
          key={row.key}
          article={row.article}
          onRemove={() => setRows(rows.filter((other) => other !== row))}
        >
          <CartonFields
            row={row}
            onChange={(patch) => setRows(rows.map((other) => (other === row ? { ...row, ...patch } : other)))}
          />
        </ArticleGridCard>
      ))}
    </LabelPrintPanel>
  );
}

/**
 * Sends just the changed field. The tab finds the row by object identity and puts a merged copy in
 * its place, so a row must never be changed in place. An emptied copies field arrives as null and
 * is stored as 0.
 */
function CartonFields({ row, onChange }: { row: CartonRow; onChange: (patch: Partial<CartonRow>) => void }) {
  const t = useT();
  const { ratio, ratiosFor } = useLookupMasters();
  const { setRatioId: ownSetId, sizeScaleId, colours } = row.article;
  // The article's own set leads the choices even if its size scale does not list it. The Set drops
  // it the second time when both lookups give the same object, and the filter removes an own set
  // that was not found.
  const sets = [...new Set([ratio(ownSetId), ...ratiosFor(sizeScaleId)])].filter((set) => set !== undefined);
  // Without a set there is nothing to pack by, so the warning stands in for all three fields.
  if (sets.length === 0) return <Alert severity="warning">{t('stockops.labels.noRatio')}</Alert>;
  return (
    <FieldGrid columns={3} minWidth={140}>
      <OptionSelect
        label={t('common.colour')}
        value={row.colour}
        onChange={(colour) => onChange({ colour })}
        options={toOptions(
          colours.map(({ name }) => name),
          colourLabel,
        )}
      />
      <OptionSelect
        label={t('stockops.labels.set')}
        value={row.setRatioId}
        onChange={(setRatioId) => onChange({ setRatioId })}
        options={sets.map((set) => ({ value: set.id, label: `${set.name} (${pairsPerSet(set)})` }))}
      />
      <IntegerField
        autoFocus
        label={t('stockops.labels.cartons')}
        max={999}
        value={row.copies}
        onChange={(copies) => onChange({ copies: copies ?? 0 })}
      />
    </FieldGrid>
  );
}
