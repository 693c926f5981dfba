/*
 * Adds a supplier or edits one, in a dialog. The form holds texts and an id; `save` turns empty
 * texts into null, sends the supplier and then, for a new one, its opening balance as a second
 * request. Between the two the new id goes into the form, so that a retry updates the same
 * supplier. An edit also tells the form how to read the stored supplier again.
 */
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import { SUPPLIER_GST_TYPES } from '@mirvo/domain/suppliers.ts';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import type { Binding } from '#ui/bindings.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { ManySelect } from '#ui/ManySelect.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { STATE_OPTIONS, typedGstin } from '#ui/stateOptions.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { purchaseSuppliersQuery, saveSupplier, setSupplierOpening } from './api.ts';

interface Props {
  /** The supplier to edit; without one, a new supplier is added. */
  supplier?: Supplier;
  /**
   * Fills in the name of a new supplier. The cursor then starts in the phone field instead of the
   * name.
   */
  startName?: string;
  /** Asks a new supplier's opening balance of those who may see cost. */
  withOpening?: boolean;
  /**
   * Gets the supplier as the server returned it, after the opening balance, if any, was stored
   * too.
   */
  onSaved?: (supplier: Supplier) => unknown;
  onClose: () => void;
}

/**
 * Used both for the first values and for those read again later, so the two have the same shape
 * and can be compared. Missing texts become '', since the inputs need a text.
 */
function formOf(supplier: Supplier | undefined, startName: string) {
  return {
    id: supplier?.id,
    name: supplier?.name ?? startName,
    phone: supplier?.phone ?? '',
    gstin: supplier?.gstin ?? '',
    gstType: supplier?.gstType ?? 'REGULAR',
    stateCode: supplier?.stateCode ?? '',
    city: supplier?.city ?? '',
    address: supplier?.address ?? '',
    creditDays: supplier?.creditDays || null,
    brandIds: supplier?.brandIds ?? [],
    notes: supplier?.notes ?? '',
  };
}

export function SupplierDialog({ supplier, startName = '', withOpening, onSaved, onClose }: Props) {
  const t = useT();
  // An existing supplier is never asked for an opening balance here, even if the caller sets
  // `withOpening`.
  const asksOpening = useCurrentStaffRights().special('seeCost') && withOpening && !supplier;
  const queryClient = useQueryClient();
  const form = useForm(() => formOf(supplier, startName));
  // Kept outside the form because it is not part of the supplier and goes out in a request of its
  // own.
  const [opening, setOpening] = useState<number | null>(null);
  const { values } = form;
  // An empty GSTIN is fine, as a supplier need not have one; a partly typed one blocks Save.
  const badGstin = values.gstin !== '' && !isValidGstin(values.gstin);

  async function save() {
    // The spread carries the id: undefined adds a supplier, a known one updates it. The members
    // after it replace the raw texts, so they must stay below it. An edited supplier keeps its
    // kind, and a new one becomes 'SUPPLIER'.
    const saved = await saveSupplier({
      ...values,
      name: values.name.trim(),
      phone: values.phone || null,
      gstin: values.gstin || null,
      address: blankToNull(values.address),
      city: blankToNull(values.city),
      stateCode: values.stateCode || null,
      notes: blankToNull(values.notes),
      kind: supplier?.kind ?? 'SUPPLIER',
      creditDays: values.creditDays ?? 0,
    });
    // The supplier exists from here on: should the opening balance fail, the next Save must not add another.
    form.set({ id: saved.id });
    // By now the supplier is stored, so the lists are refreshed even if the opening balance fails.
    // The failure itself still leaves `save`, which keeps it from counting as a success.
    try {
      // An empty field and 0 both send nothing.
      if (opening) await setSupplierOpening(saved.id, opening);
    } finally {
      // Not awaited, so a slow refresh does not hold up the dialog.
      void queryClient.invalidateQueries({ queryKey: ['suppliers'] });
    }
    return saved;
  }

  return (
    <FormDialog
      title={t(supplier ? 'purchases.suppliers.edit' : 'purchases.suppliers.add')}
      canSubmit={values.name.trim() !== '' && !badGstin}
      onSubmit={save}
      source={
        supplier &&
        form.record(async () => {
          // The query returns the whole list, so the supplier is looked up in it by id.
          const now = stillThere(await readAgain(purchaseSuppliersQuery), (entry) => entry.supplier.id === supplier.id);
          return formOf(now.supplier, startName);
        })
      }
      // How a bill is taxed, and what of its GST is credit, follows from its supplier.
      refresh={[['purchases'], ['purchase-returns']]}
      onSuccess={onSaved}
      onClose={onClose}
    >
      <FieldGrid>
        <TextInput autoFocus={!startName} required label={t('common.name')} maxLength={120} {...form.field('name')} />
        <PhoneInput autoFocus={startName !== ''} label={t('common.phone')} {...form.field('phone')} />
        <CapitalsInput
          label={t('purchases.suppliers.gstin')}
          clean={capitalsAndDigits(15)}
          value={values.gstin}
          onChange={(typed) => form.set(typedGstin(typed))}
          error={badGstin}
          helperText={badGstin && t('purchases.suppliers.gstinBad')}
        />
        <OptionSelect
          label={t('purchases.suppliers.gstType')}
          options={toOptions(SUPPLIER_GST_TYPES, (type) => t(`purchases.suppliers.gstTypes.${type}`))}
          {...form.field('gstType')}
        />
        <OptionSelect
          label={t('purchases.suppliers.state')}
          helperText={t('purchases.suppliers.stateHelp')}
          options={withEmpty('—', STATE_OPTIONS)}
          {...form.field('stateCode')}
        />
        <TextInput label={t('purchases.suppliers.city')} maxLength={80} {...form.field('city')} />
        <FullRow>
          <TextInput label={t('common.address')} multiline minRows={2} maxLength={300} {...form.field('address')} />
        </FullRow>
        <IntegerField
          label={t('purchases.suppliers.creditDays')}
          max={365}
          suffix={t('common.days')}
          {...form.field('creditDays')}
        />
        <BrandsField {...form.field('brandIds')} />
      </FieldGrid>
      {asksOpening && (
        <RupeeField
          label={t('purchases.suppliers.opening')}
          helperText={t('purchases.suppliers.openingHelp')}
          value={opening}
          onChange={setOpening}
        />
      )}
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </FormDialog>
  );
}

function BrandsField(field: Binding<string[]>) {
  const t = useT();
  const { brands, brandName } = useLookupMasters();
  // A shop without brands sees no field. The form's `brandIds` stay as they were and are still
  // sent.
  if (brands.length === 0) return null;
  return (
    <ManySelect
      label={t('purchases.suppliers.brands')}
      options={brands.map(({ id }) => id)}
      nameOf={brandName}
      {...field}
    />
  );
}
