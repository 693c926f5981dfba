/*
 * Adds or edits a raw material, and records opening stock for one, through form dialogs.
 * `MaterialDialog` serves both adding and editing: `draftOf` turns a record, or nothing, into form
 * values, and `save` turns them back into what the API takes. Opening stock sits in a second form
 * that is shown and sent only for a new material; an existing one gets it through
 * `OpeningStockDialog`, which uses the same fields.
 */
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { MATERIAL_KINDS, MATERIAL_UNITS, type MaterialUnit } from '@mirvo/domain/production.ts';
import Typography from '@mui/material/Typography';
import { digitsOnly } from '#hands/digits.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { materialKindName, unitShortName } from '#topics/print/production/texts.ts';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { type Form, useForm } from '#ui/useForm.ts';
import { createMaterial, materialQuery, openMaterialStock, updateMaterial } from '../api.ts';
import { MilliQtyField, NotesField } from '../kit/fields.tsx';
import { MaterialSupplierPicker } from '../kit/pickers.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SAVING } from '../kit/saving.tsx';

interface Props {
  /** The material to edit; without one, a new one is added. */
  material?: RawMaterial;
  onSaved?: (material: RawMaterial) => unknown;
  onClose: () => void;
}

/**
 * A stored GST rate of 0 becomes null, so its field starts empty, and `save` sends null back as 0.
 * An edit also runs this on the reread record, which gives it the same shape as the form's values.
 */
function draftOf(material: RawMaterial | undefined) {
  return {
    name: material?.name ?? '',
    code: material?.code ?? '',
    kind: material?.kind ?? 'UPPER',
    unit: material?.unit ?? 'SQFT',
    lowQtyMilli: material?.lowQtyMilli ?? null,
    supplierId: material?.supplierId ?? null,
    gstRateBp: material?.gstRateBp || null,
    hsn: material?.hsn ?? '',
    notes: material?.notes ?? '',
    active: material?.active ?? true,
  };
}

export function MaterialDialog({ material, onSaved, onClose }: Props) {
  const t = useT();
  const form = useForm(() => draftOf(material));
  // Kept apart from `form` because `save` spreads all of that form's values into the request, and
  // opening figures may go only with a new material.
  const opening = useForm(NO_OPENING);
  const { values } = form;

  function save() {
    // The spread passes kind, unit, low level, supplier and active as they are; the lines after it
    // must stay below it to replace the raw text. ' Sole ' goes out as 'Sole', and an empty HSN as
    // null.
    const fields = {
      ...values,
      name: values.name.trim(),
      code: blankToNull(values.code),
      gstRateBp: values.gstRateBp ?? 0,
      hsn: values.hsn || null,
      notes: blankToNull(values.notes),
    };
    // Returns before the opening values are read, so an edit never sends them.
    if (material) return updateMaterial(material.id, fields);
    const { qtyMilli, rate } = opening.values;
    // An empty or zero quantity leaves both opening fields out, even if a rate was typed. A
    // quantity of 2500, which is 2.5 units, without a rate goes out with an opening rate of 0.
    return createMaterial(qtyMilli ? { ...fields, openingQtyMilli: qtyMilli, openingRate: rate ?? 0 } : fields);
  }

  // The unit is locked while the material has a quantity other than zero, because that number
  // counts thousandths of the unit and would change its meaning. `source` is given only for an
  // edit and rereads the record.
  return (
    <FormDialog
      {...SAVING}
      title={t(material ? 'production.materials.edit' : 'production.materials.add')}
      canSubmit={values.name.trim() !== ''}
      onSubmit={save}
      source={material && form.record(async () => draftOf((await readAgain(materialQuery(material.id))).material))}
      success={t('common.saved')}
      onSuccess={onSaved}
      onClose={onClose}
    >
      <TextInput
        required
        autoFocus={!material}
        label={t('production.materials.name')}
        placeholder={t('production.materials.namePh')}
        maxLength={120}
        {...form.field('name')}
      />
      <FieldGrid>
        <OptionSelect
          label={t('production.materials.kind')}
          options={toOptions(MATERIAL_KINDS, materialKindName)}
          {...form.field('kind')}
        />
        <OptionSelect
          label={t('production.materials.unit')}
          options={toOptions(MATERIAL_UNITS, (unit) => t(`production.unitName.${unit}`))}
          disabled={Boolean(material?.qtyMilli)}
          {...form.field('unit')}
        />
        <MilliQtyField label={t('production.materials.lowLevel')} unit={values.unit} {...form.field('lowQtyMilli')} />
        <TextInput label={t('production.materials.code')} maxLength={30} {...form.field('code')} />
        <FullRow>
          <MaterialSupplierPicker
            label={t('production.materials.defaultSupplier')}
            value={values.supplierId}
            onChange={(supplier) => form.set({ supplierId: supplier?.id ?? null })}
          />
        </FullRow>
        <PercentField label={t('production.gst')} max={BP_SCALE} {...form.field('gstRateBp')} />
        <TextInput
          label={t('production.hsn')}
          inputMode="numeric"
          value={values.hsn}
          onChange={(typed) => form.set({ hsn: digitsOnly(typed, 8) })}
        />
      </FieldGrid>
      {!material && (
        <>
          <Typography sx={{ fontWeight: 700, mb: -2 }}>{t('production.materials.openingTitle')}</Typography>
          <OpeningFields form={opening} unit={values.unit} />
        </>
      )}
      <NotesField {...form.field('notes')} />
      {material && <SwitchField label={t('production.materials.inUse')} {...form.field('active')} />}
    </FormDialog>
  );
}

/**
 * Both dialogs start their opening form from this one object, and its type also shapes the props
 * of `OpeningFields`. Null stands for a field that is not filled in.
 */
const NO_OPENING: Record<'qtyMilli' | 'rate', number | null> = { qtyMilli: null, rate: null };

function OpeningFields({
  form,
  unit,
  autoFocus,
}: {
  form: Form<typeof NO_OPENING>;
  unit: MaterialUnit;
  autoFocus?: boolean;
}) {
  const t = useT();
  // Without the cost right the rate field is not rendered, so `rate` stays null and is sent as 0.
  const { canSeeProductionCost } = useProductionRights();
  return (
    <>
      <Hint>{t('production.materials.openingHelp')}</Hint>
      <FieldGrid>
        <MilliQtyField
          autoFocus={autoFocus}
          label={t('production.materials.openingQty')}
          unit={unit}
          {...form.field('qtyMilli')}
        />
        {canSeeProductionCost && (
          <RupeeField
            label={t('production.materials.ratePer', { unit: unitShortName(unit) })}
            {...form.field('rate')}
          />
        )}
      </FieldGrid>
    </>
  );
}

export function OpeningStockDialog({ material, onClose }: { material: RawMaterial; onClose: () => void }) {
  const t = useT();
  const form = useForm(NO_OPENING);
  const { qtyMilli, rate } = form.values;
  // `canSubmit` asks for a quantity other than zero, so the `?? 0` on it mainly satisfies the
  // type; on the rate it matters whenever that field is empty or hidden.
  return (
    <FormDialog
      {...SAVING}
      maxWidth="xs"
      title={t('production.materials.openingTitle')}
      subtitle={material.name}
      canSubmit={Boolean(qtyMilli)}
      onSubmit={() => openMaterialStock(material.id, { qtyMilli: qtyMilli ?? 0, rate: rate ?? 0 })}
      success={t('common.saved')}
      onClose={onClose}
    >
      <OpeningFields autoFocus form={form} unit={material.unit} />
    </FormDialog>
  );
}
