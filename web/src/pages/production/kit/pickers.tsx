/*
 * Offers pickers for materials, workers, open orders and suppliers, each a thin layer that feeds a
 * query's list, loading state and error to `RecordPicker`. A form holds only an id, so the pickers
 * turn it back into a record for display. For materials and orders the id may be missing from the
 * list on offer, and a second query then finds the record; its result fills the shown value but
 * does not join the choices.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { Karigar } from '@mirvo/domain/api/production/karigars.ts';
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrderRow } from '@mirvo/domain/api/production/orders.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import type { ReactNode, RefObject } from 'react';
import { useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { articleTitle, milliQtyText } from '#topics/print/production/texts.ts';
import { useSupplierList } from '#topics/suppliers/supplierChoices.ts';
import { joinParts } from '#ui/format.ts';
import { RecordPicker } from '#ui/RecordPicker.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { karigarsQuery, materialListQuery, openOrdersQuery, orderQuery, productionMaterialsQuery } from '../api.ts';

/**
 * `value` is an id, but `onChange` hands over the whole record or null, so a form can also read
 * other fields of the choice.
 */
interface PickerProps<Item> {
  value: string | null;
  onChange: (item: Item | null) => void;
  label?: string;
  disabled?: boolean;
  autoFocus?: boolean;
  goOnTo?: RefObject<HTMLElement | null>;
  adder?: (name: string, tabIndex: number) => ReactNode;
}

/** A saved record may name a material that has since gone out of use, and so is in another list. */
export function useMaterial(id: string | null): RawMaterial | undefined {
  const inUse = useQuery(productionMaterialsQuery).data;
  const found = inUse?.find((material) => material.id === id);
  // Waits until the in-use list has arrived and lacks the id; otherwise this list would be
  // requested while the first was still loading. With 'm7' absent from the first list, this one is
  // read and searched for it.
  const notInUse = useQuery({ ...materialListQuery(true), enabled: Boolean(id && inUse && !found) }).data;
  // Undefined for a null id, and also while the list that holds the material is still loading.
  return found ?? notInUse?.find((material) => material.id === id);
}

/** The picked one as it is now: a colour or size may have been added since. */
export function usePickedArticle(picked: Article | null): Article | null {
  // The copy that was picked stands in until the query has data, so the form does not go blank in
  // between.
  return useQuery(articleRunQuery(picked?.id)).data?.article ?? picked;
}

export function MaterialPicker({
  exclude = [],
  ...picker
}: PickerProps<RawMaterial> & { exclude?: readonly (string | null)[] }) {
  const t = useT();
  const { data = [], isLoading, error } = useQuery(productionMaterialsQuery);
  // The current value stays on offer even when `exclude` names it, as `MaterialRows` does for each
  // filled row. With exclude [A, B] and value A, B is left out and A stays.
  const offered = data.filter(({ id }) => id === picker.value || !exclude.includes(id));
  return (
    <RecordPicker
      label={t('production.material')}
      {...picker}
      whenLeft
      value={useMaterial(picker.value) ?? null}
      items={offered}
      loading={isLoading}
      failure={error}
      none={t('production.materials.noneToPick')}
      text={(material) => material.name}
      row={({ name, qtyMilli, unit, low }) => (
        <>
          <Box sx={{ flex: 1, overflowWrap: 'anywhere' }}>{name}</Box>
          <Typography variant="body2" sx={{ ml: 1, color: low ? THEME_COLOURS.alert : 'text.secondary' }}>
            {milliQtyText(qtyMilli, unit)}
          </Typography>
        </>
      )}
    />
  );
}

export function KarigarPicker(picker: PickerProps<Karigar>) {
  const t = useT();
  const { data = [], isLoading, error } = useQuery(karigarsQuery);
  // Each list row wraps its worker, and the picker needs the bare record to match ids and pass it
  // on.
  const karigars = data.map((row) => row.karigar);
  return (
    <RecordPicker
      label={t('production.karigar')}
      {...picker}
      value={karigars.find(({ id }) => id === picker.value) ?? null}
      items={karigars}
      loading={isLoading}
      failure={error}
      none={t('production.karigars.noneToPick')}
      text={(karigar) => karigar.name}
      row={({ name, kind }) => (
        <div>
          <TwoLines main={name} sub={kind === 'JOBWORKER' && t('production.workerKind.JOBWORKER')} />
        </div>
      )}
    />
  );
}

/** An entry may name an order that was finished meanwhile, and so has left the list. */
function useOrder(id: string | null): ProductionOrderRow | undefined {
  const open = useQuery(openOrdersQuery).data;
  const found = open?.find((order) => order.id === id);
  // Runs only once the open list has loaded without the id, so an order that is still open costs
  // no extra request.
  const finished = useQuery({ ...orderQuery(id ?? ''), enabled: Boolean(id && open && !found) }).data;
  return found ?? finished?.order;
}

export function OpenOrderPicker(picker: PickerProps<ProductionOrderRow>) {
  const t = useT();
  const { data = [], isLoading, error } = useQuery(openOrdersQuery);
  // The choices are open orders only, yet a finished one that is already chosen still shows, by
  // way of `useOrder`.
  return (
    <RecordPicker
      label={t('production.orders.orderOptional')}
      {...picker}
      whenLeft
      value={useOrder(picker.value) ?? null}
      items={data}
      loading={isLoading}
      failure={error}
      none={t('production.orders.noneOpen')}
      text={(order) => joinParts(order.number, order.articleNo)}
      names={(order) => [order.number]}
      row={(order) => (
        <div>
          <TwoLines main={<b>{order.number}</b>} sub={joinParts(articleTitle(order), pairsText(order.totalPairs))} />
        </div>
      )}
    />
  );
}

export function MaterialSupplierPicker(picker: PickerProps<{ id: string; name: string }>) {
  const t = useT();
  const { data: suppliers = [], isLoading, error } = useSupplierList('SUPPLIER');
  // The supplier list is the only source here, so an id outside it shows as no choice.
  return (
    <RecordPicker
      label={t('production.supplier')}
      {...picker}
      value={suppliers.find(({ id }) => id === picker.value) ?? null}
      items={suppliers}
      loading={isLoading}
      failure={error}
      none={t('production.purchase.noSuppliers')}
      text={(supplier) => supplier.name}
    />
  );
}
