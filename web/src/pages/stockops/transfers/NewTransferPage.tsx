/*
 * Builds and dispatches a stock transfer from one location to another. The form draft holds the
 * header fields and one size grid for each picked article; transfer lines and the pair total are
 * derived from those grids on every render and not stored. Each grid reads the article's stock at
 * the source location and uses it as its upper limit. Focus moves in a loop, from the picker to
 * the newest or scanned article's grid and back, so that a transfer can be entered without a
 * mouse.
 */
import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useRef } from 'react';
import { useNavigate } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { ActionBar } from '#ui/ActionBar.tsx';
import { DateField } from '#ui/DateField.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { ArticleGridCard } from '../kit/ArticleGridCard.tsx';
import { linesOfGrid, runGrid } from '../kit/runGrid.ts';
import { sendTransfer, transferLink, TRANSFERS_AND_STOCK } from './api.ts';
import { NeedsTwoLocations } from './NeedsTwoLocations.tsx';

/**
 * What the user has entered, before defaults are applied. `to` stays empty until a destination is
 * chosen, and `cartons` is null when not given, which differs from 0.
 */
interface Draft {
  from: string;
  to: string;
  date: string;
  cartons: number | null;
  carrier: string;
  notes: string;
  /**
   * One entry for each article, in the order picked. `grid` maps a colour to its quantities by
   * size; `scanned` remembers the last variant scanned for the article, so that its grid can put
   * the focus there.
   */
  items: { article: Article; scanned?: VariantRecord; grid: GridValue }[];
}

/**
 * The form must be inside the gate. It mounts after the locations are there, and its starting
 * values, the default source among them, are taken at that first render.
 */
export function NewTransferPage() {
  return (
    <NeedsTwoLocations>
      <TransferForm />
    </NeedsTwoLocations>
  );
}

/**
 * Owns the draft and hands each grid its part of it. A change replaces the `items` array and the
 * one item concerned, so the other items keep their identity; the `other === item` comparisons for
 * editing and removing rely on that.
 */
function TransferForm() {
  const t = useT();
  const navigate = useNavigate();
  const { locations, defaultLocation } = useLookupMasters();
  const form = useForm<Draft>({
    from: defaultLocation?.id ?? '',
    to: '',
    date: todayIst(),
    cartons: null,
    carrier: '',
    notes: '',
    items: [],
  });
  const narrow = useIsNarrowScreen();
  const picker = useRef<HTMLInputElement>(null);
  const { from, date, cartons, carrier, notes, items } = form.values;
  // The source is left out, so the same place can't be picked on both sides.
  const destinations = locations.filter((location) => location.id !== from);
  // Until a destination is chosen, the first other location stands in: with A, B and C and source
  // A, it is B. If the user picks B and then makes B the source too, `to` still says B; the select
  // then shows blank and the dispatch button stays disabled until another place is chosen.
  const to = form.values.to || (destinations[0]?.id ?? '');
  const listed = items.map((item) => item.article.id);
  // Flattened because one article's grid can give several lines. These same lines are counted for
  // the total and sent, so the figure in the action bar matches the request.
  const lines = items.flatMap(({ article, grid }) => linesOfGrid(article.id, grid));
  const pairs = sumOf(lines, (line) => totalPairs(line.sizes));

  // The request id comes from `usePosting` and not from the form. Empty carrier and notes go out
  // as null. On success the stock queries are refreshed along with the transfers, as a dispatch
  // changes both.
  const send = usePosting(
    (_: void, id) =>
      sendTransfer({
        id,
        fromLocationId: from,
        toLocationId: to,
        date,
        cartons,
        carrier: blankToNull(carrier),
        notes: blankToNull(notes),
        lines,
      }),
    {
      inline: true,
      endsForm: true,
      refresh: TRANSFERS_AND_STOCK,
      // Replaces the form in the history, so that Back from the new transfer doesn't return to a
      // form already sent.
      onSuccess: ({ transfer }) => navigate(transferLink(transfer.id), { replace: true }),
    },
  );
  useKeepTyped(form.isBegun, send.savedAway);

  return (
    <>
      <PageHeader title={t('stockops.transfer.new')} back="/transfers" />
      <SectionCard>
        <Stack spacing={2}>
          <FieldGrid columns={4}>
            <OptionSelect
              label={t('stockops.transfer.from')}
              options={namedOptions(locations)}
              {...form.field('from')}
            />
            <OptionSelect
              label={t('stockops.transfer.to')}
              options={namedOptions(destinations)}
              {...form.field('to')}
              value={to === from ? '' : to}
            />
            <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
            <IntegerField label={t('stockops.transfer.cartons')} max={9999} {...form.field('cartons')} />
          </FieldGrid>
          <FieldGrid>
            <TextInput label={t('stockops.transfer.carrier')} maxLength={80} {...form.field('carrier')} />
            <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
          </FieldGrid>
          <ArticlePicker
            autoFocus={!narrow}
            inputRef={picker}
            label={t('stockops.transfer.addArticle')}
            inStockOnly
            exclude={listed}
            onPick={(article, scanned) => {
              // A new article is added with an empty grid. Scanning one already listed keeps its
              // typed quantities and just updates `scanned`, which moves the focus to that
              // variant. A plain pick of a listed article changes nothing.
              const isListed = listed.includes(article.id);
              if (!isListed) form.set({ items: [...items, { article, scanned, grid: {} }] });
              else if (scanned)
                form.set({ items: items.map((one) => (one.article.id === article.id ? { ...one, scanned } : one)) });
              // False in one case: an article already listed was picked without a scan, so no grid
              // has anything new to focus.
              return scanned !== undefined || !isListed;
            }}
          />
        </Stack>
      </SectionCard>
      {items.length === 0 && (
        <EmptyState title={t('stockops.transfer.pickArticles')} sub={t('stockops.transfer.pickHelp')} />
      )}
      {items.map((item) => (
        <ArticleGridCard
          key={item.article.id}
          article={item.article}
          onRemove={() => form.set({ items: items.filter((other) => other !== item) })}
        >
          <TransferSizeGrid
            articleId={item.article.id}
            locationId={from}
            autoFocus={item.scanned ?? item === items.at(-1)}
            onEnd={() => picker.current?.focus()}
            value={item.grid}
            onChange={(grid) => form.set({ items: items.map((other) => (other === item ? { ...item, grid } : other)) })}
          />
        </ArticleGridCard>
      ))}
      <ErrorAlert error={send.error} />
      <ActionBar summary={<b>{pairsText(pairs)}</b>}>
        <Button
          variant="contained"
          disabled={pairs === 0 || to === from}
          loading={send.busy}
          onClick={() => send.run()}
        >
          {t('stockops.transfer.dispatch')}
        </Button>
      </ActionBar>
    </>
  );
}

/**
 * One article's grid, limited to what the source has. Everything but the two ids is passed
 * straight on to `SizeColourGrid`.
 */
function TransferSizeGrid({
  articleId,
  locationId,
  ...field
}: {
  articleId: string;
  locationId: string;
  /**
   * The scanned variant if there is one; otherwise true for the last article in the list and false
   * for the rest, so that one grid takes the focus after a plain pick.
   */
  autoFocus: boolean | VariantRecord;
  onEnd: () => void;
  value: GridValue;
  onChange: (grid: GridValue) => void;
}) {
  const t = useT();
  // The source is part of the query, so changing it loads another location's stock. The typed
  // quantities live in the draft and survive the change.
  const run = useQuery(articleRunQuery(articleId, locationId));
  return (
    <Loaded query={run}>
      {({ sizes, rows }) => {
        // A colour that has sold out meanwhile stays in sight until its pairs are taken out.
        const stocked = rows.filter(
          ({ colour, cells }) => cells.some((cell) => cell.qty > 0) || totalPairs(field.value[colour]) > 0,
        );
        // Reached when no colour has stock here and none has pairs typed in. With 2 pairs of a
        // sold-out colour still typed, its row is shown instead, so that they can be removed.
        if (stocked.length === 0) return <Alert severity="warning">{t('stockops.transfer.noStockHere')}</Alert>;
        // The test passes sizes that are made in the colour and in stock. The resulting hints do
        // double duty below: shown as the stock at source, and set as the maximum for each cell.
        const grid = runGrid(sizes, stocked, (cell) => cell.made && cell.qty > 0);
        return (
          <SizeColourGrid {...grid} {...field} max={grid.hints} hintLabel={t('stockops.transfer.stockAtSource')} />
        );
      }}
    </Loaded>
  );
}
