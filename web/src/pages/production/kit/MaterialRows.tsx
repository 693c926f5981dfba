/*
 * Edits a list of materials with quantities as a controlled form part: the rows live in the
 * caller, and each change hands back a new array. A row may be half filled while someone types, so
 * both of its fields allow null, and `completeRows` is the step that drops unfinished rows before
 * a request. A material picked in one row is withheld from the pickers of the others.
 */
import type { MaterialQty } from '@mirvo/domain/production.ts';
import Stack from '@mui/material/Stack';
import { AddButton } from '#ui/AddButton.tsx';
import { FieldRow, MilliQtyField } from './fields.tsx';
import { MaterialPicker, useMaterial } from './pickers.tsx';

export interface MaterialRow {
  materialId: string | null;
  qtyMilli: number | null;
}

/**
 * Each press of the add button appends this same object, which works because rows are replaced by
 * spread copies and not changed in place.
 */
export const NEW_MATERIAL_ROW: MaterialRow = { materialId: null, qtyMilli: null };

/** The rows that name a material and a quantity, as a request carries them. */
export const completeRows = (rows: readonly MaterialRow[]): MaterialQty[] =>
  rows.flatMap(({ materialId, qtyMilli }) => (materialId && qtyMilli ? { materialId, qtyMilli } : []));

/** The quantities that were typed beside known materials, by material id. */
export type TypedQuantities = Record<string, number | null>;

/**
 * Keeps materials whose quantity is null or 0; `completeRows` drops them when the result passes
 * through it.
 */
export const typedRows = (typed: TypedQuantities): MaterialRow[] =>
  Object.entries(typed).map(([materialId, qtyMilli]) => ({ materialId, qtyMilli }));

interface RowProps {
  value: MaterialRow;
  onChange: (row: MaterialRow) => void;
  onRemove?: (() => void) | false;
  exclude: readonly (string | null)[];
  label?: string;
}

export function MaterialRowFields({ value, onChange, onRemove, ...picker }: RowProps) {
  return (
    <FieldRow onRemove={onRemove}>
      <MaterialPicker
        {...picker}
        value={value.materialId}
        onChange={(material) => onChange({ ...value, materialId: material?.id ?? null })}
      />
      <MilliQtyField
        unit={useMaterial(value.materialId)?.unit}
        value={value.qtyMilli}
        onChange={(qtyMilli) => onChange({ ...value, qtyMilli })}
      />
    </FieldRow>
  );
}

interface Props {
  value: readonly MaterialRow[];
  onChange: (rows: MaterialRow[]) => void;
  addLabel: string;
  /** Materials that the form already shows elsewhere. */
  exclude?: readonly string[];
  minRows?: number;
}

/** Materials of the person's choosing, each at most once, with their quantities. */
export function MaterialRows({ value: rows, onChange, addLabel, exclude = [], minRows = 0 }: Props) {
  // Also holds each row's own material, so the picker has to let its current value through: with
  // rows A and B both get [A, B], yet the first still offers A.
  const taken = [...exclude, ...rows.map((row) => row.materialId)];
  return (
    <Stack spacing={2}>
      {rows.map((row, index) => (
        <MaterialRowFields
          key={index}
          value={row}
          exclude={taken}
          onChange={(changed) => onChange(rows.with(index, changed))}
          onRemove={rows.length > minRows && (() => onChange(rows.toSpliced(index, 1)))}
        />
      ))}
      <AddButton label={addLabel} onClick={() => onChange([...rows, NEW_MATERIAL_ROW])} sx={{ alignSelf: 'start' }} />
    </Stack>
  );
}
