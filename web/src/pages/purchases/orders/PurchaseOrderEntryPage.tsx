/*
 * Takes a new purchase order: supplier, dates, delivery location, notes and a grid of article
 * lines. What is typed is handed to a keeper on each render and can seed the form when it starts
 * again, until it is saved or the user starts afresh. Saving checks the entry, posts it under the
 * id the keeper gives, and goes on to the new order's page. A refused save turns on the hints
 * about what is missing.
 */
import { todayIst } from '@mirvo/domain/dates.ts';
import Button from '@mui/material/Button';
import { useRef, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { SupplierPicker } from '#topics/suppliers/SupplierPicker.tsx';
import { ActionBar } from '#ui/ActionBar.tsx';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StartAfresh } from '#ui/StartAfresh.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { MissingEntry, useLocationChoice } from '../entry/fields.tsx';
import { refuseSave } from '../entry/refuseSave.ts';
import { type GoodsStart, typedGoods } from '../entry/typedGoods.ts';
import { useSaveShortcut } from '../entry/useSaveShortcut.ts';
import { useSupplierChoice } from '../entry/useSupplierChoice.ts';
import { buildOrderLines, type PurchaseEntryBlock, totalBlockPairs } from '../grid/entryBlocks.ts';
import { PurchaseLinesGrid } from '../grid/PurchaseLinesGrid.tsx';
import { refreshPurchasing } from '../purchasing.ts';
import { saveOrder } from './api.ts';

/**
 * The part of the entry that useForm holds. Supplier and location live in their own hooks, so
 * useKeep below is given them separately.
 */
interface OrderValues {
  date: string;
  expectedDate: string;
  notes: string;
  blocks: PurchaseEntryBlock[];
}
/**
 * Made once for the module because the page and the form share it: the page gets its start from
 * useStart, and the form reports its entry through useKeep.
 */
const typedOrders = typedGoods<OrderValues>('order');

export function PurchaseOrderEntryPage() {
  const [params] = useSearchParams();
  // A supplier in the address, as in a link from elsewhere, preselects that supplier; without the
  // parameter this is null.
  const { start, startAfresh } = typedOrders.useStart({ supplierId: params.get('supplier') });
  // The key ties the form's state to the start. A start with another id mounts a new form, which
  // is what empties the fields, since useForm and useState would otherwise keep their old values.
  return <OrderForm key={start.id} start={start} onAfresh={startAfresh} />;
}

function OrderForm({ start, onAfresh }: { start: GoodsStart<OrderValues>; onAfresh: () => void }) {
  const t = useT();
  const navigate = useNavigate();
  // Fields take the cursor by themselves only on wide screens. There it goes to the supplier
  // picker, or to the article field when the form began with a supplier. Both tests read
  // start.supplierId and not the current choice, so picking a supplier later doesn't change them.
  const narrow = useIsNarrowScreen();
  const supplier = useSupplierChoice(start.supplierId);
  const location = useLocationChoice(start.locationId);
  const form = useForm<OrderValues>({ date: todayIst(), expectedDate: '', notes: '', blocks: [] }, start.typed);
  // Set by a refused save, so an untouched form shows no complaint about a missing supplier or
  // pairs. A bad date doesn't wait for this and shows at once.
  const [tried, setTried] = useState(false);

  const { values } = form;
  const { date, expectedDate, notes, blocks } = values;
  const pairs = totalBlockPairs(blocks);
  // The dates are compared as text. An empty expected date is allowed and must be ruled out first,
  // because an empty string sorts before any date. The same day as the order passes; only an
  // earlier one is bad.
  const badDate = expectedDate !== '' && expectedDate < date;
  const kept = typedOrders.useKeep(start, { supplierId: supplier.value?.id, locationId: location.value, values });
  // Shared by two components: the supplier picker moves on to it, and the lines grid attaches it
  // to its article input.
  const articleField = useRef<HTMLInputElement>(null);
  // The supplier's id comes in as an argument, so save can pass one it has already found to be
  // present. Blank fields go out as null, not as empty strings.
  const posting = usePosting(
    (supplierId: string) =>
      kept.save((id) =>
        saveOrder({
          id,
          supplierId,
          date,
          expectedDate: expectedDate || null,
          locationId: location.value || null,
          notes: blankToNull(notes),
          lines: buildOrderLines(blocks),
        }),
      ),
    {
      inline: true,
      endsForm: true,
      refresh: refreshPurchasing,
      // Replaces the form in the browser history, so Back from the new order doesn't return to the
      // form just saved.
      onSuccess: ({ order }) => navigate(path`/purchase-orders/${order.id}`, { replace: true }),
    },
  );

  function save() {
    // The button and the keyboard shortcut both come through here, so neither can post without a
    // supplier, without pairs or with a bad date.
    if (supplier.value && pairs > 0 && !badDate) void posting.run(supplier.value.id);
    else refuseSave(() => setTried(true));
  }
  useSaveShortcut(save);

  return (
    <>
      <PageHeader
        title={t('purchases.orders.new')}
        back="/purchase-orders"
        actions={
          kept.isBegun && (
            <StartAfresh
              onConfirm={() => {
                // The kept entry is dropped before the new start is asked for, so the old typing
                // isn't there to be picked up again.
                kept.forget();
                onAfresh();
              }}
            />
          )
        }
      />
      <SectionCard>
        <FieldGrid columns={4} minWidth={150}>
          <FullRow>
            <SupplierPicker
              {...supplier}
              goOnTo={articleField}
              autoFocus={!narrow && !start.supplierId}
              error={tried && !supplier.value}
            />
          </FullRow>
          <DateField look="back" orToday label={t('purchases.orders.date')} {...form.field('date')} />
          <DateField
            look="around"
            start={date}
            clearable
            label={t('purchases.orders.expected')}
            error={badDate}
            helperText={badDate && t('purchases.orders.badDate')}
            {...form.field('expectedDate')}
          />
          <LocationSelect label={t('purchases.orders.deliverTo')} {...location} />
          <FullRow>
            <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
          </FullRow>
        </FieldGrid>
      </SectionCard>
      <PurchaseLinesGrid
        articleField={articleField}
        autoFocus={!narrow && Boolean(start.supplierId)}
        blocks={blocks}
        onChange={form.field('blocks').onChange}
        supplier={supplier.value}
      />
      <ErrorAlert error={posting.error} />
      <ActionBar
        summary={
          <>
            {pairs > 0 && <b>{pairsText(pairs)}</b>}
            {tried && <MissingEntry hasSupplier={supplier.value !== null} pairs={pairs} />}
          </>
        }
      >
        <Button size="large" variant="contained" loading={posting.busy} onClick={save}>
          {t('purchases.orders.save')}
        </Button>
      </ActionBar>
    </>
  );
}
