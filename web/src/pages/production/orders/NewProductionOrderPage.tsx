/*
 * Creates a production order: the user picks an article, enters pairs by colour and size, checks
 * the material need and sets a plan. One form holds all the typed values and is handed to the
 * cards, which write back into it. The cells of the chosen colours are derived from it, and the
 * total, the material need and the posted grid all come from those cells. Nothing past the picker
 * is shown until an article is chosen, and a successful save leads to the new order.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToggleChips } from '#ui/ToggleChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { type Form, useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { bomQuery, createOrder } from '../api.ts';
import { ProductionErrorAlert } from '../kit/failures.tsx';
import { NotesField } from '../kit/fields.tsx';
import { gridToCells, pairsGrid } from '../kit/grid.ts';
import { orderLink } from '../kit/links.ts';
import { ArticleGrid } from '../kit/PairsGrid.tsx';
import { usePickedArticle } from '../kit/pickers.tsx';
import { SaveRow, SAVING } from '../kit/saving.tsx';
import { MaterialNeedCard } from './MaterialNeedCard.tsx';

interface OrderForm {
  article: Article | null;
  /**
   * Names of the ticked colours; they decide which part of the pairs counts.
   */
  colours: string[];
  /** Also keeps the pairs of a colour that is not chosen just now. */
  pairs: GridValue;
  /**
   * The dates, the location and the note are empty strings when not set, and pass through
   * unlessBlank before they are sent.
   */
  plannedStart: string;
  plannedEnd: string;
  locationId: string;
  note: string;
}

export function NewProductionOrderPage() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const navigate = useNavigate();
  const form = useForm<OrderForm>({
    article: null,
    colours: [],
    pairs: {},
    plannedStart: '',
    plannedEnd: '',
    locationId: '',
    note: '',
  });
  // From here on the page works with the article this hook returns, not with the raw form value.
  const article = usePickedArticle(form.values.article);
  const { colours, pairs, plannedStart, plannedEnd, locationId, note } = form.values;
  // Disabled until an article is chosen, so the empty id is never asked for.
  const bom = useQuery({ ...bomQuery(article?.id ?? ''), enabled: article !== null });
  // Goes by the chosen colours, not by the keys of the pairs. With 20 typed for one colour and 15
  // for another, unticking the second leaves 20 in the total, the material need and the order;
  // ticking it again brings back 35 without retyping.
  const cells = colours.flatMap((colour) => gridToCells({ [colour]: pairs[colour] ?? {} }));

  // The grid is rebuilt from the cells and not taken from the form's pairs, which may still hold
  // colours that are not chosen.
  const saving = usePosting(
    (_: void, id) =>
      createOrder({
        id,
        articleId: article?.id ?? '',
        grid: Object.entries(pairsGrid(cells)).map(([colour, sizes]) => ({ colour, sizes })),
        plannedStart: unlessBlank(plannedStart),
        plannedEnd: unlessBlank(plannedEnd),
        locationId: unlessBlank(locationId),
        note: unlessBlank(note),
      }),
    {
      ...SAVING,
      inline: true,
      endsForm: true,
      // Replaces the form in the browser history, so going back from the new order does not return
      // to a form that has already been saved.
      onSuccess: ({ order }) => navigate(orderLink(order.id), { replace: true }),
    },
  );
  useKeepTyped(form.isBegun, saving.savedAway);

  // Picking the same article again changes nothing and keeps the typed pairs. Another article
  // starts with all its colours ticked and no pairs, since the old colours and sizes need not
  // exist there; the dates, location and note stay. The reset drops the state of a save tried for
  // the previous article.
  function pick(picked: Article) {
    if (picked.id === article?.id) return false;
    form.set({ article: picked, colours: picked.colours.map(({ name }) => name), pairs: {} });
    saving.reset();
  }

  // A missing bill of materials warns but does not block: saving asks only for at least one cell.
  // The material card waits for the query to answer, so the warning does not flash up while the
  // bill is loading. The pairs card is keyed by article, which mounts it afresh for another one.
  return (
    <>
      <PageHeader
        back="/production/orders"
        title={t('production.orders.new')}
        subtitle={t('production.orders.newSubtitle')}
      />
      <SectionCard title={t('production.orders.whichArticle')}>
        <ArticlePicker autoFocus={!narrow} kind="FOOTWEAR" chosen={article !== null} onPick={pick} />
        {article && (
          <Box sx={{ mt: 1.5, fontWeight: 700 }}>
            <TitleWithChips title={joinParts(article.articleNo, article.name)}>
              {bom.data && (
                <ToneChip
                  tone={bom.data.bom ? 'success' : 'warning'}
                  label={t(bom.data.bom ? 'production.orders.hasBom' : 'production.orders.noBom')}
                />
              )}
            </TitleWithChips>
          </Box>
        )}
      </SectionCard>
      <ProductionErrorAlert error={bom.error} />
      {article && (
        <>
          <PairsToMakeCard key={article.id} article={article} form={form} total={sumOf(cells, (cell) => cell.qty)} />
          {bom.data && <MaterialNeedCard articleId={article.id} bom={bom.data.bom} cells={cells} />}
          <PlanCard form={form} />
          <SaveRow label={t('production.orders.create')} posting={saving} canSave={cells.length > 0} />
        </>
      )}
    </>
  );
}

function PairsToMakeCard({ article, form, total }: { article: Article; form: Form<OrderForm>; total: number }) {
  const t = useT();
  const { colourHex } = useLookupMasters();
  // Filtering the article's own list keeps its colour order, whatever order the colours were
  // ticked in.
  const chosen = article.colours.filter(({ name }) => form.values.colours.includes(name));
  // The colour's own hex comes first, and the lookup by name fills in when it has none.
  const options = article.colours.map(({ name, hex }) => ({
    value: name,
    label: colourLabel(name),
    icon: <ColourDot hex={hex ?? colourHex(name)} />,
  }));
  // An article with a single colour gets no toggles, as that colour is ticked on picking. When all
  // are unticked, a hint takes the place of the grid and the total falls to zero.
  return (
    <SectionCard title={t('production.orders.pairsTitle')}>
      <Stack spacing={1.5}>
        {options.length > 1 && <ToggleChips options={options} {...form.field('colours')} />}
        {chosen.length > 0 ? (
          <ArticleGrid autoFocus article={article} colours={chosen} {...form.field('pairs')} />
        ) : (
          <Hint>{t('production.orders.pickColour')}</Hint>
        )}
        <Typography sx={{ fontWeight: 700 }}>{t('production.orders.totalPairs', { count: total })}</Typography>
      </Stack>
    </SectionCard>
  );
}

function PlanCard({ form }: { form: Form<OrderForm> }) {
  const t = useT();
  const { locations, defaultLocation } = useLookupMasters();
  const { plannedStart, plannedEnd } = form.values;
  // The default location is left out because the empty option already stands for it and bears its
  // name. Choosing that option leaves the location blank in the form.
  const others = namedOptions(locations.filter((location) => location !== defaultLocation));
  // An end date that would fall before the new start is moved up to it: with the end on the 5th, a
  // start on the 10th makes both the 10th. An empty end stays empty, and clearing the start leaves
  // the end alone, as no date sorts before an empty string.
  const startOn = (date: string) =>
    form.set({ plannedStart: date, plannedEnd: plannedEnd && plannedEnd < date ? date : plannedEnd });
  // The end cannot be picked before the start, or before today in Indian time when there is no
  // start. The location is asked for only when there is more than one to choose from.
  return (
    <SectionCard title={t('production.orders.planTitle')}>
      <FieldGrid columns={3}>
        <DateField
          look="around"
          clearable
          label={t('production.orders.plannedStart')}
          value={plannedStart}
          onChange={startOn}
        />
        <DateField
          look="ahead"
          start={plannedStart}
          clearable
          label={t('production.orders.plannedEnd')}
          min={plannedStart || todayIst()}
          {...form.field('plannedEnd')}
        />
        {locations.length > 1 && (
          <OptionSelect
            label={t('production.orders.stockTo')}
            options={withEmpty(defaultLocation?.name ?? t('common.none'), others)}
            {...form.field('locationId')}
          />
        )}
        <FullRow>
          <NotesField {...form.field('note')} />
        </FullRow>
      </FieldGrid>
    </SectionCard>
  );
}
