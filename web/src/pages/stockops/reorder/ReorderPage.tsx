/*
 * Shows what to order again, grouped by supplier, and turns it into purchase orders, a printed
 * list or messages. The suggestion comes from a query that follows the filters and is refreshed by
 * socket events. Typed quantities live apart from it in this page's state and are laid over it at
 * each render, so a refresh doesn't wipe them. The cards, the print and the orders all work from
 * these merged groups.
 */
import type { ReorderSuggestion } from '@mirvo/domain/api/stockops.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { showErrorToast } from '#platform/toast.ts';
import { BrandCategoryFilter } from '#topics/footwear/BrandCategoryFilter.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { shownFigures } from '#ui/shownFigures.ts';
import { SwitchField } from '#ui/SwitchField.tsx';
import { useForm } from '#ui/useForm.ts';
import { REORDER, reorderQuery } from '../api.ts';
import { ItemCard, ItemHead } from '../kit/cards.tsx';
import { NO_TARGET } from '../kit/filters.ts';
import { StockToolChips } from '../kit/StockToolChips.tsx';
import { printReorderList, reorderLineKey, withEdits, type ReorderEdits } from './reorderList.ts';
import { ReorderSupplierCard } from './ReorderSupplierCard.tsx';
import { type OrdersMade, useReorderOrders } from './useReorderOrders.ts';

/** Each card is a table, and many suppliers begin with a few. */
const CARDS_AT_FIRST = 40;

/**
 * Leaves out days, which neither the line walk nor the comparison needs.
 */
type Suggestion = Omit<ReorderSuggestion, 'days'>;

/**
 * Flattens the groups to lines, those without a supplier last.
 */
const linesOf = ({ suppliers, noSupplier }: Suggestion) =>
  [...suppliers, ...(noSupplier ? [noSupplier] : [])].flatMap((group) => group.articles);

/** Sales add to the list all day. What somebody else has ordered shows in the lines that were there. */
function pairsOnOrder(list: Suggestion, shown: Suggestion): unknown {
  // A line with nothing on order maps to an empty object, which keeps it distinct from a line that
  // is no longer in the list.
  const onOrder = new Map(linesOf(list).map((line) => [reorderLineKey(line), line.onOrder ?? {}]));
  // Walks only the lines of the shown list, in its order, so additions leave the result unchanged.
  // If A and B were shown and the list now holds A with {7: 2} and C, the result is [{7: 2},
  // 'enough']: B has dropped out and C is ignored.
  return linesOf(shown).map((line) => onOrder.get(reorderLineKey(line)) ?? 'enough');
}

export function ReorderPage() {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const { locations } = useLookupMasters();
  const shopName = useCurrentShop().data?.name ?? '';
  const filter = useForm({ ...NO_TARGET, locationId: '', roundToSets: false });
  // What remains after taking out the location and the rounding is the brand and category target,
  // used both for the query and for the filter fields.
  const { locationId, roundToSets, ...target } = filter.values;
  const query = reorderQuery(target, locationId, roundToSets);
  const suggestion = useQuery(query);
  // Stock, articles and purchase orders all feed the suggestion, so a change to any of them marks
  // it as stale.
  useInvalidateOnSocketEvents({
    'article.changed': [REORDER],
    'stock.changed': [REORDER],
    'purchaseOrder.changed': [REORDER],
  });

  // Holds only the lines somebody has typed in; a line without an entry follows the suggestion.
  const [edits, setEdits] = useState<ReorderEdits>({});
  // Before the first answer there are no suppliers, so the groups are empty and both header
  // buttons are disabled.
  const { suppliers = [], noSupplier } = suggestion.data ?? {};
  const groups = [...suppliers, ...(noSupplier ? [noSupplier] : [])].map((group) => withEdits(group, edits));
  const orders = useReorderOrders(
    ({ lines }) => {
      // Once lines have been ordered, their typed quantities must go, or they would cover the next
      // suggestion and invite a second order. Entries for other lines stay: with a|black and b|red
      // typed and a|black ordered, b|red is kept.
      const ordered = new Set(lines.map(reorderLineKey));
      setEdits((old) => Object.fromEntries(Object.entries(old).filter(([key]) => !ordered.has(key))));
    },
    shownFigures(query, pairsOnOrder),
  );

  // Typed quantities take the place of suggested ones, so keeping them would hide the newly
  // rounded figures on those lines. Switching therefore discards all of them.
  function changeRounding(on: boolean) {
    filter.set({ roundToSets: on });
    setEdits({});
  }

  // The header's order button needs a group that has both a supplier and pairs, whereas printing
  // needs only pairs. The cards at first are shared out among the groups with a floor of 2: 3
  // groups get 13 each, 30 groups would get 1 and so get 2. The division can't meet zero groups,
  // as the empty state takes that case. A card passes its supplier id back with the order, which
  // lets the group without one be ordered from a supplier picked there.
  return (
    <>
      <PageHeader
        title={t('stockops.reorder.title')}
        subtitle={t('stockops.reorder.subtitle')}
        actions={
          <>
            <Button
              variant="outlined"
              startIcon={<PrintOutlinedIcon />}
              disabled={!groups.some((group) => group.pairs > 0)}
              onClick={() => printReorderList(groups, shopName, special('seeCost')).catch(showErrorToast)}
            >
              {t('common.print')}
            </Button>
            {can('purchases', 'create') && (
              <Button
                variant="contained"
                disabled={orders.busy || !groups.some((group) => group.supplierId && group.pairs > 0)}
                onClick={() => orders.make(groups)}
              >
                {t('stockops.reorder.orderAll')}
              </Button>
            )}
          </>
        }
      />
      <StockToolChips here="reorder" />
      <FilterBar>
        <BrandCategoryFilter value={target} onChange={filter.set} />
        {locations.length > 1 && (
          <OptionSelect
            label={t('footwear.location')}
            options={withEmpty(t('footwear.allLocations'), namedOptions(locations))}
            {...filter.field('locationId')}
          />
        )}
        <SwitchField label={t('stockops.reorder.roundSets')} value={roundToSets} onChange={changeRounding} />
      </FilterBar>
      <Loaded query={suggestion}>
        {({ days }) =>
          groups.length === 0 ? (
            <EmptyState
              title={t('stockops.reorder.empty')}
              sub={t('stockops.reorder.emptyHelp', { days })}
              action={
                <Button variant="outlined" component={Link} to="/stock/model">
                  {t('stockops.tools.model')}
                </Button>
              }
            />
          ) : (
            groups.map((group) => (
              <ReorderSupplierCard
                key={group.supplierId ?? ''}
                group={group}
                cardsAtFirst={Math.max(2, Math.round(CARDS_AT_FIRST / groups.length))}
                shopName={shopName}
                busy={orders.busy}
                onEdit={(line, qty) => setEdits({ ...edits, [reorderLineKey(line)]: qty })}
                onOrder={(supplierId) => orders.make([{ ...group, supplierId }])}
              />
            ))
          )
        }
      </Loaded>
      {orders.made && <OrdersMadeDialog made={orders.made} onClose={orders.dismiss} />}
    </>
  );
}

/**
 * Opens after orders are made, with a link to each one and a warning that lists what was skipped,
 * if anything was.
 */
function OrdersMadeDialog({ made: { orders, skipped }, onClose }: { made: OrdersMade; onClose: () => void }) {
  const t = useT();
  return (
    <AppDialog
      compact
      maxWidth="xs"
      title={t('stockops.reorder.madeTitle', { count: orders.length })}
      onClose={onClose}
    >
      {orders.map(({ order }) => (
        <ItemCard key={order.id} to={path`/purchase-orders/${order.id}`}>
          <ItemHead title={joinParts(order.number, order.supplierName)} right={pairsText(order.pairs)} />
        </ItemCard>
      ))}
      {skipped.length > 0 && (
        <Alert severity="warning">{t('stockops.reorder.skipped', { list: skipped.join(', ') })}</Alert>
      )}
    </AppDialog>
  );
}
