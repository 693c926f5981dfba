/*
 * Adds or edits a supplier's scheme: a named offer over a span of dates, with slabs that each join
 * a target to a reward. One form holds all the values, slab rows included, and a change to one row
 * replaces the whole array through setRows. Rows may be half filled while the user types; the
 * dialog can be submitted once every row counts as a slab. SlabFields draws one row and passes its
 * changes up, and the basis decides whether targets are typed in rupees or in pairs.
 */
import type { SchemeSlab, SupplierScheme } from '@mirvo/domain/api/supplierSchemes.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { MAX_SCHEME_SLABS, SCHEME_SLAB_KINDS } from '@mirvo/domain/purchasing.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { SupplierPicker } from '#topics/suppliers/SupplierPicker.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { WIDE_SCRIPT } from '#ui/theme.ts';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { useSupplierChoice } from '../entry/useSupplierChoice.ts';
import { refreshSchemes, saveScheme, schemesQuery } from './api.ts';

interface Props {
  /** The scheme to edit; without one, a new scheme is added. */
  scheme?: SupplierScheme;
  /**
   * The supplier the picker starts from. The schemes page passes its filter value here, which may
   * name none.
   */
  supplierId: string;
  onClose: () => void;
}

/**
 * A slab while it is being typed: reach and value stay null until they are filled in, and a row
 * with either missing holds back the submit.
 */
interface SlabRow {
  reach: number | null;
  kind: SchemeSlab['kind'];
  value: number | null;
}

/**
 * The limit for a target in pairs. The rupee field for the other basis is given no limit here.
 */
const MAX_PAIRS = 10_000_000;

const blankSlab = (kind: SlabRow['kind'] = 'PERCENT'): SlabRow => ({ reach: null, kind, value: null });

/**
 * Gives the form's values for a stored scheme, or the defaults of a new one: today as the start,
 * no end date, VALUE as the basis and one blank slab. A missing brand or note becomes an empty
 * string for its field, and the request turns it back into null. Editing calls this on opening and
 * again when the source reads the record, so both results have the same shape.
 */
const formOf = (scheme?: SupplierScheme) => ({
  name: scheme?.name ?? '',
  brandId: scheme?.brandId ?? '',
  fromDate: scheme?.fromDate ?? todayIst(),
  toDate: scheme?.toDate ?? '',
  basis: scheme?.basis ?? 'VALUE',
  notes: scheme?.notes ?? '',
  rows: scheme?.slabs.map((slab): SlabRow => slab) ?? [blankSlab()],
});

export function SupplierSchemeDialog({ scheme, supplierId, onClose }: Props) {
  const t = useT();
  const { brandsWith } = useLookupMasters();
  const supplier = useSupplierChoice(supplierId);
  const form = useForm(() => formOf(scheme));
  const { rows } = form.values;
  /** The row whose target is typed next. */
  const [newest, setNewest] = useState<number>();
  const setRows = form.field('rows').onChange;

  const { name, brandId, fromDate, toDate, basis, notes } = form.values;
  // Null and zero both count as not filled in, and such a row drops out here. The length check
  // below relies on that: with one finished row and one whose reach is null, slabs has 1 entry
  // against 2 rows, so the form is not complete.
  const slabs = rows.flatMap(({ reach, kind, value }) => (reach && value ? [{ reach, kind, value }] : []));
  // The dates are compared as text, which gives the right order only while they are written year
  // first. An end on the same day as the start is accepted, and an empty end date fails because it
  // sorts before any start.
  const complete = name.trim() !== '' && fromDate !== '' && toDate >= fromDate && slabs.length === rows.length;
  // The id is undefined for a new scheme, which is how one request type serves both adding and
  // editing.
  const fields = {
    id: scheme?.id,
    name: name.trim(),
    brandId: brandId || null,
    basis,
    fromDate,
    toDate,
    slabs,
    notes: blankToNull(notes),
  };

  // A target in rupees means nothing as one in pairs.
  function chooseBasis(chosen: SupplierScheme['basis']) {
    // Choosing the basis that is already set keeps the targets. On a real change just reach is
    // cleared, while kind and value stay, so the form is incomplete until each target has been
    // typed again.
    if (chosen !== basis) setRows(rows.map((row) => ({ ...row, reach: null })));
    form.set({ basis: chosen });
    // A changed basis swaps the reach field for another component, which mounts anew, so autoFocus
    // takes effect on the first row, where retyping starts.
    setNewest(0);
  }

  return (
    <FormDialog
      title={t(scheme ? 'purchases.schemes.edit' : 'purchases.schemes.new')}
      canSubmit={complete && supplier.value !== null}
      onSubmit={() => supplier.value && saveScheme({ ...fields, supplierId: supplier.value.id })}
      source={
        scheme &&
        form.record(async () => {
          const schemes = await readAgain(schemesQuery({ supplierId: scheme.supplierId }));
          return formOf(stillThere(schemes, (view) => view.scheme.id === scheme.id).scheme);
        })
      }
      refresh={refreshSchemes}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        required
        label={t('purchases.schemes.name')}
        placeholder={t('purchases.schemes.nameHint')}
        maxLength={120}
        {...form.field('name')}
      />
      <FieldGrid>
        <SupplierPicker {...supplier} allowAdd={false} disabled={Boolean(scheme)} />
        <OptionSelect
          label={t('purchases.schemes.brand')}
          options={withEmpty(t('purchases.schemes.allBrands'), namedOptions(brandsWith(scheme?.brandId)))}
          {...form.field('brandId')}
        />
        <DateField look="around" required clearable label={t('common.from')} {...form.field('fromDate')} />
        <DateField
          look="ahead"
          start={fromDate}
          required
          clearable
          label={t('common.to')}
          error={toDate !== '' && toDate < fromDate}
          {...form.field('toDate')}
        />
      </FieldGrid>
      <ChoiceChips
        label={t('purchases.schemes.basis')}
        options={[
          { value: 'VALUE', label: t('purchases.schemes.basisValue') },
          { value: 'PAIRS', label: t('purchases.schemes.basisPairs') },
        ]}
        value={basis}
        onChange={chooseBasis}
      />
      <Typography variant="subtitle2">{t('purchases.schemes.slabs')}</Typography>
      {rows.map((row, index) => (
        <SlabFields
          key={index}
          row={row}
          autoFocus={index === newest}
          basis={basis}
          onChange={(patch) => setRows(rows.with(index, { ...row, ...patch }))}
          onRemove={rows.length > 1 ? () => setRows(rows.toSpliced(index, 1)) : undefined}
        />
      ))}
      {rows.length < MAX_SCHEME_SLABS && (
        <AddButton
          label={t('purchases.schemes.addSlab')}
          size="small"
          onClick={() => {
            // The new slab takes over the kind of the last row, so a series of slabs of one kind
            // needs that kind chosen once.
            setRows([...rows, blankSlab(rows.at(-1)?.kind)]);
            // Here rows is still the array from before the addition, so its length is the index of
            // the new row: with two rows present, the third gets index 2.
            setNewest(rows.length);
          }}
          sx={{ alignSelf: 'flex-start', mt: -1 }}
        />
      )}
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </FormDialog>
  );
}

interface SlabProps {
  row: SlabRow;
  autoFocus: boolean;
  basis: SupplierScheme['basis'];
  /**
   * The dialog spreads the patch over the row, so a patch names just the fields that change.
   */
  onChange: (patch: Partial<SlabRow>) => void;
  /**
   * Missing when the scheme has a single row. That disables the delete button, so one slab is left
   * at all times.
   */
  onRemove?: () => void;
}

/**
 * The input for the reward by kind, so that a percentage, a rupee amount and a number of pairs are
 * each typed in a fitting field.
 */
const VALUE_FIELDS = { PERCENT: PercentField, AMOUNT: RupeeField, FREE_PAIRS: IntegerField };

/**
 * Draws one slab row and keeps no state of its own. Choosing another kind also clears value,
 * because 10 as a percentage is a different reward from 10 rupees or 10 pairs.
 */
function SlabFields({ row, autoFocus, basis, onChange, onRemove }: SlabProps) {
  const t = useT();
  // A kind that only the server knows keeps its figure as it is stored.
  const ValueField = VALUE_FIELDS[row.kind] ?? IntegerField;
  const sx = { flex: '1 1 130px', [`&${WIDE_SCRIPT}`]: { flexBasis: 200 } };
  // Shared by the two possible reach fields, so that the basis changes the component, label and
  // limit but not how the target is read or stored.
  const reach = { autoFocus, value: row.reach, onChange: (typed: number | null) => onChange({ reach: typed }), sx };
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 1, rowGap: 1.5 }}>
      {basis === 'VALUE' ? (
        <RupeeField label={t('purchases.schemes.reachValue')} {...reach} />
      ) : (
        <IntegerField label={t('purchases.schemes.reachPairs')} max={MAX_PAIRS} {...reach} />
      )}
      <OptionSelect
        amountNext
        label={t('purchases.schemes.get')}
        options={toOptions(SCHEME_SLAB_KINDS, (kind) => t(`purchases.schemes.kind.${kind}`))}
        value={row.kind}
        onChange={(kind) => onChange({ kind, value: null })}
        sx={{ flex: '1 1 185px' }}
      />
      <ValueField
        label={t('purchases.schemes.value')}
        value={row.value}
        onChange={(value) => onChange({ value })}
        sx={sx}
      />
      <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} disabled={!onRemove} onClick={onRemove} />
    </Box>
  );
}
