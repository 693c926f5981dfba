/*
 * Lists suggested stock moves between locations and turns the ticked ones into transfers.
 * Suggestions are ticked by a key of route, article and colour; posting groups them by route and
 * sends one transfer for each, in sequence. Ticks are cleared as the transfers go through, so
 * after a failure the ticks that remain are the work still to do. Afterwards the user lands on the
 * new transfer, or on the list if there were several.
 */
import type { TransferSuggestion } from '@mirvo/domain/api/transfers.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { ColourName } from '#topics/footwear/ColourName.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { ActionBar } from '#ui/ActionBar.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { shownFigures } from '#ui/shownFigures.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { ItemCard, ItemHead } from '../kit/cards.tsx';
import { NO_TARGET } from '../kit/filters.ts';
import { useGroupPosting, useTicks } from '../kit/hooks.ts';
import { SizeCellsTable } from '../kit/SizeCellsTable.tsx';
import { articleTitle } from '../kit/texts.ts';
import { sendTransfer, suggestionsQuery, transferLink, TRANSFERS_AND_STOCK } from './api.ts';

/**
 * `makeTransfers` splits this string again to get the two ids back, so the order and the separator
 * must stay the same in both places.
 */
const routeOf = ({ fromLocationId, toLocationId }: TransferSuggestion) => `${fromLocationId}|${toLocationId}`;
/**
 * The route is part of the key because the same article and colour can be suggested on two routes,
 * and each must be ticked on its own. Also used as the React key, so it has to be unique in the
 * list.
 */
const keyOf = (suggestion: TransferSuggestion) => `${routeOf(suggestion)}|${suggestion.articleId}|${suggestion.colour}`;

export function TransferSuggestionsTab() {
  const t = useT();
  const navigate = useNavigate();
  const mayMake = useCurrentStaffRights().can('transfers', 'create');
  const filter = useForm(NO_TARGET);
  const query = suggestionsQuery(filter.values);
  const list = useQuery(query);
  const ticks = useTicks();
  const postGroup = useGroupPosting();
  // Only suggestions in the current list count. A tick whose suggestion has been filtered away
  // adds nothing to the totals or to what is sent.
  const chosen = list.data?.suggestions.filter((suggestion) => ticks.has(keyOf(suggestion))) ?? [];

  /** One transfer for each route. What has been sent is unticked at once, so that a retry sends only the rest. */
  async function makeTransfers(): Promise<string[]> {
    const made = [];
    // Three ticks, two from A to B and one from A to C, give two transfers. `chosen` belongs to
    // the render that started the run, so unticking inside the loop doesn't change the groups
    // still to come.
    for (const [route, group] of Map.groupBy(chosen, routeOf)) {
      // The empty defaults are there for the type checker: `routeOf` always puts a bar between the
      // ids, so the split gives both parts.
      const [fromLocationId = '', toLocationId = ''] = route.split('|');
      const lines = group.map(({ articleId, colour, sizes }) => ({ articleId, colour, sizes }));
      // oxlint-disable-next-line no-await-in-loop -- A failure must stop the transfers that follow.
      const { transfer } = await postGroup(route, (id) =>
        sendTransfer({ id, fromLocationId, toLocationId, date: todayIst(), lines }),
      );
      // Must follow the awaited post: if that throws, this route and the later ones keep their
      // ticks.
      ticks.untick(group.map(keyOf));
      made.push(transfer.id);
    }
    // The ids feed the count in the success message and the choice of page below. They are
    // returned only if every route went through.
    return made;
  }

  // `source` describes what the user agreed to: the key and sizes of each ticked suggestion, so
  // unticked ones play no part. When a run gives back nothing, the button below loads the list
  // again, so that the next try starts from current suggestions.
  const make = usePosting(makeTransfers, {
    endsForm: true,
    source: shownFigures(query, ({ suggestions }) =>
      suggestions.filter((one) => ticks.has(keyOf(one))).map((one) => [keyOf(one), one.sizes]),
    ),
    refresh: TRANSFERS_AND_STOCK,
    success: (made) => t('stockops.transfer.made', { count: made.length }),
    // A single transfer opens on its own page. With two or more, no one page would show them all,
    // so it goes to the list.
    onSuccess: ([first, second]) => navigate(first && !second ? transferLink(first) : '/transfers'),
  });

  return (
    <>
      <FilterBar>
        <BrandCategoryFilter value={filter.values} onChange={filter.set} />
      </FilterBar>
      <Loaded query={list}>
        {({ suggestions, days }) =>
          suggestions.length === 0 ? (
            <EmptyState title={t('stockops.transfer.noSuggest')} sub={t('stockops.transfer.suggestHelp', { days })} />
          ) : (
            <>
              <Hint spaced>{t('stockops.transfer.suggestHelp', { days })}</Hint>
              <CardGrid paged columns={{ lg: 2 }}>
                {suggestions.map((suggestion) => (
                  <ItemCard key={keyOf(suggestion)} choice={mayMake && ticks.choice(keyOf(suggestion))}>
                    <SuggestedMove suggestion={suggestion} />
                  </ItemCard>
                ))}
              </CardGrid>
            </>
          )
        }
      </Loaded>
      {chosen.length > 0 && (
        <ActionBar
          summary={
            <b>{t('stockops.transfer.chosen', { count: chosen.length, pairs: sumOf(chosen, (one) => one.pairs) })}</b>
          }
        >
          <Button variant="contained" loading={make.busy} onClick={async () => (await make.run()) || list.refetch()}>
            {t('stockops.transfer.makeTransfer')}
          </Button>
        </ActionBar>
      )}
    </>
  );
}

/**
 * Shows, size by size, how many pairs to move next to what each side has now, so the suggestion
 * can be judged before ticking it.
 */
function SuggestedMove({ suggestion }: { suggestion: TransferSuggestion }) {
  const t = useT();
  // A `Map` keeps insertion order, so sorting first makes `detail.keys()` give the columns in size
  // order, while the cells below look up by size. `toSorted` returns a new array and leaves the
  // cached query data as it was.
  const detail = new Map(
    suggestion.detail.toSorted((a, b) => a.sizeSort - b.sizeSort).map((size) => [size.size, size]),
  );
  return (
    <>
      <ItemHead
        title={articleTitle(suggestion)}
        sub={
          <>
            <ColourName colour={suggestion.colour} />
            <div>
              {suggestion.fromName} → {suggestion.toName}
            </div>
          </>
        }
        right={pairsText(suggestion.pairs)}
      />
      <SizeCellsTable
        sizes={[...detail.keys()]}
        rows={[
          {
            label: t('stockops.transfer.move'),
            cell: (size) => ({ text: detail.get(size)?.qty, tone: 'IN', bold: true }),
          },
          { label: t('stockops.transfer.hasFrom'), cell: (size) => ({ text: detail.get(size)?.fromQty }) },
          {
            label: t('stockops.transfer.hasTo'),
            // A size the destination has run out of gets the `OUT` tone: 0 pairs is marked, 3
            // pairs is plain.
            cell: (size) => ({ text: detail.get(size)?.toQty, tone: detail.get(size)?.toQty ? 'PLAIN' : 'OUT' }),
          },
        ]}
      />
    </>
  );
}
