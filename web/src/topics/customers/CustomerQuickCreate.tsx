/*
 * A small dialog that creates a customer from a name, an optional mobile number and city, and,
 * where wholesale applies, a kind. The form holds the values, FormDialog runs the saving, and the
 * created record goes to `onCreated`.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import { CUSTOMER_KINDS, type CustomerKind } from '@mirvo/domain/customers.ts';
import { Fragment } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { isShortPhone, PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { createCustomer } from './api.ts';

interface Props {
  onClose: () => void;
  onCreated: (customer: Customer) => void;
  initialName?: string;
  initialPhone?: string;
  initialKind?: CustomerKind;
}

/** Puts a customer on file without leaving the screen. Mount it only while it shows. */
export function CustomerQuickCreate({ onClose, onCreated, initialName, initialPhone, initialKind }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Both the shop and the staff member must qualify. Otherwise the choice of kind is hidden, and
  // `save` leaves the kind out even if the caller gave an initial one.
  const wholesale = useCurrentShopLines()?.wholesale && can('wholesale', 'create');
  const form = useForm({ name: initialName ?? '', phone: initialPhone ?? '', city: '', kind: initialKind ?? 'RETAIL' });
  const { name, phone, city, kind } = form.values;

  // FormDialog supplies the id of the new record. Blank phone and city are sent as null and not as
  // empty text.
  const save = (id: string) =>
    createCustomer({
      id,
      name: name.trim(),
      phone: phone || null,
      city: city.trim() || null,
      kind: wholesale ? kind : undefined,
    });

  // The key on the fragment mounts the name and mobile fields anew when the kind changes, so that
  // the cursor returns from the chips to the name, or to the mobile number if a name is there.
  // What was typed survives, because the form holds it and not the inputs.
  return (
    <FormDialog
      title={t('customers.new')}
      maxWidth="xs"
      canSubmit={name.trim() !== '' && !isShortPhone(phone)}
      onSubmit={save}
      refresh={[['customers']]}
      onSuccess={onCreated}
      onClose={onClose}
    >
      {wholesale && (
        <ChoiceChips
          label={t('customers.kind.label')}
          options={toOptions(CUSTOMER_KINDS, (each) => t(`customers.kind.${each}`))}
          {...form.field('kind')}
        />
      )}
      <Fragment key={kind}>
        <TextInput label={t('common.name')} required autoFocus={!name} maxLength={120} {...form.field('name')} />
        <PhoneInput label={t('common.mobile')} autoFocus={Boolean(name)} {...form.field('phone')} />
      </Fragment>
      <TextInput label={t('customers.city')} maxLength={80} {...form.field('city')} />
    </FormDialog>
  );
}
