import type { Karigar } from '@mirvo/domain/api/production/karigars.ts';
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrderRow } from '@mirvo/domain/api/production/orders.ts';
import Autocomplete from '@mui/material/Autocomplete';
import Box from '@mui/material/Box';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { articleTitle, milliQtyText } from '#topics/print/production/texts.ts';
import { useSupplierChoices } from '#topics/suppliers/supplierChoices.ts';
import { joinParts } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useTypedName } from '#ui/useTypedName.ts';
import { karigarsQuery, materialListQuery, openOrdersQuery, productionMaterialsQuery } from '../api.ts';

interface PickerProps<Item> {
  value: string | null;
  onChange: (item: Item | null) => void;
  label?: string;
  disabled?: boolean;
}

interface ListProps<Item> {
  items: readonly Item[];
  loading?: boolean;
  none: string;
  text: (item: Item) => string;
  row?: (item: Item) => ReactNode;
}

function Picker<Item extends { id: string }>({
  value,
  onChange,
  label,
  disabled,
  items,
  loading,
  none,
  text,
  row = text,
}: PickerProps<Item> & ListProps<Item>) {
  const t = useT();
  const chosen = items.find((item) => item.id === value) ?? null;
  const name = useTypedName(chosen ? text(chosen) : undefined);
  return (
    <Autocomplete<Item>
      autoHighlight
      size="small"
      disabled={disabled}
      options={items}
      value={chosen}
      onChange={(_, item) => onChange(item)}
      {...name.field}
      getOptionKey={(item) => item.id}
      getOptionLabel={text}
      isOptionEqualToValue={(one, other) => one.id === other.id}
      loading={loading}
      loadingText={t('common.loading')}
      noOptionsText={none}
      renderOption={({ key, ...option }, item) => (
        <li key={key} {...option}>
          {row(item)}
        </li>
      )}
      renderInput={({ slotProps, ...params }) => (
        <TextField
          {...params}
          label={label}
          slotProps={{ ...slotProps, htmlInput: { ...slotProps.htmlInput, ...name.unread } }}
        />
      )}
    />
  );
}

/** A saved record may name a material that has since gone out of use, and so is in another list. */
export function useMaterial(id: string | null): RawMaterial | undefined {
  const inUse = useQuery(productionMaterialsQuery).data;
  const found = inUse?.find((material) => material.id === id);
  const notInUse = useQuery({ ...materialListQuery(true), enabled: Boolean(id && inUse && !found) }).data;
  return found ?? notInUse?.find((material) => material.id === id);
}

export function MaterialPicker({
  exclude = [],
  ...picker
}: PickerProps<RawMaterial> & { exclude?: readonly (string | null)[] }) {
  const t = useT();
  const { data = [], isLoading } = useQuery(productionMaterialsQuery);
  const chosen = useMaterial(picker.value);
  const offered = data.filter(({ id }) => id === picker.value || !exclude.includes(id));
  return (
    <Picker
      label={t('production.material')}
      {...picker}
      items={chosen && !offered.includes(chosen) ? [chosen, ...offered] : offered}
      loading={isLoading}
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
  const { data = [], isLoading } = useQuery(karigarsQuery);
  return (
    <Picker
      label={t('production.karigar')}
      {...picker}
      items={data.map((row) => row.karigar)}
      loading={isLoading}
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

export function OpenOrderPicker(picker: PickerProps<ProductionOrderRow>) {
  const t = useT();
  const { data = [], isLoading } = useQuery(openOrdersQuery);
  return (
    <Picker
      label={t('production.orders.orderOptional')}
      {...picker}
      items={data}
      loading={isLoading}
      none={t('production.orders.noneOpen')}
      text={(order) => joinParts(order.number, order.articleNo)}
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
  const suppliers = useSupplierChoices('SUPPLIER');
  return (
    <Picker
      label={t('production.supplier')}
      {...picker}
      items={suppliers}
      none={t('production.purchase.noSuppliers')}
      text={(supplier) => supplier.name}
    />
  );
}
