/*
 * Supplies the fields and row layouts for production forms. Quantities go through `MilliQtyField`,
 * which shows units but holds thousandths, so 2.5 is held as 2500; typed text is first cut to a
 * shape that fits this scale. The row components lay out and label their fields and leave the
 * values to the caller.
 */
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import type { ComponentProps, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { optionalLabel, unitShortName } from '#topics/print/production/texts.ts';
import { DecimalField, type NumberFieldProps } from '#ui/DecimalField.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { type FieldProps, TextInput } from '#ui/TextInput.tsx';
import { WIDE_SCRIPT } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';

/** One point, three decimals and ten characters at most. */
function limitMilliText(text: string): string {
  // Later points are dropped and their digits joined: '12.3456.7' becomes '12.345'. A point at the
  // end survives, so typing can go on after '12.'. The cut to ten comes last and counts the point,
  // which turns '1234567.891' into '1234567.89'.
  const [whole = '', ...decimals] = text.split('.');
  return (decimals.length > 0 ? `${whole}.${decimals.join('').slice(0, 3)}` : whole).slice(0, 10);
}

/** Holds thousandths of the unit. */
export function MilliQtyField({ unit, ...field }: NumberFieldProps & { unit: string | null | undefined }) {
  const t = useT();
  // `field` is spread after the label, so a caller can reword that, but before scale, limit and
  // suffix, which stay fixed.
  return (
    <DecimalField
      label={t('production.qty')}
      {...field}
      scale={1000}
      limit={limitMilliText}
      suffix={unitShortName(unit)}
    />
  );
}

interface TextProps extends FieldProps {
  value: string;
  onChange: (text: string) => void;
}

/**
 * The label can be replaced by the caller, as `field` is spread last.
 */
export function NotesField({ maxLength = 300, ...field }: TextProps & { maxLength?: number }) {
  const t = useT();
  return <TextInput label={optionalLabel(t('common.notes'))} maxLength={maxLength} {...field} />;
}

interface RowProps {
  /** Shows the delete button. */
  onRemove?: (() => void) | false;
  children: ReactNode;
}

/** A wrapping row of fields in a list of rows. A picker takes the most room. */
export function FieldRow({ onRemove, children }: RowProps) {
  const t = useT();
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        columnGap: 1,
        rowGap: 1.5,
        '& > .MuiTextField-root': { flex: '1 1 112px', minWidth: 0 },
        [`&${WIDE_SCRIPT} > .MuiTextField-root`]: { flexBasis: 150 },
        '& > .MuiAutocomplete-root': { flex: '3 1 210px', minWidth: 0 },
      }}
    >
      {children}
      {onRemove && <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={onRemove} />}
    </Box>
  );
}

interface QtyRowProps extends ComponentProps<typeof MilliQtyField> {
  name: string;
  hint: string;
}

/** A known material, and the quantity of it that moves. */
export function MaterialQtyRow({ name, hint, ...field }: QtyRowProps) {
  // The group's label ties the quantity field to its material, since the field's own label need
  // not name it.
  return (
    <Box role="group" aria-label={name} sx={{ display: 'flex', alignItems: 'center', gap: 1.5 }}>
      <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <TwoLines main={<b>{name}</b>} sub={hint} />
      </Box>
      <MilliQtyField {...field} sx={{ width: 132, flexShrink: 0 }} />
    </Box>
  );
}
