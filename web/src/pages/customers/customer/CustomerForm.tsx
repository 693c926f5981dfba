/*
 * Edits one customer's profile and, where the caller allows it, the customer's kind and wholesale
 * terms. The customer record becomes form values through customerFormModel, the fields change
 * those values, and customerChanges turns them back into the update request. Saving stays disabled
 * until the name, phones, GSTIN and discount pass their checks. A successful save refreshes the
 * customer queries and then hands control back through onDone.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import { CUSTOMER_KINDS, RATE_BASES } from '@mirvo/domain/customers.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { type CustomerRecord, customerQuery } from '#topics/customers/api.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { isShortPhone, PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { STATE_OPTIONS, typedGstin } from '#ui/stateOptions.ts';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { updateCustomer } from '../api.ts';
import { customerChanges, customerFormModel } from './customerFormModel.ts';

interface Props {
  customer: CustomerRecord;
  /**
   * The referrer as saved, used for display until another is picked. It is undefined both when
   * there is none and while the card's query has no data yet.
   */
  referrer: Customer | undefined;
  /** The shop's wholesale line is on, and the person may set this customer's terms. */
  wholesale: boolean;
  /**
   * Called after a successful save and also when the person leaves without saving, so it must do
   * no more than close the form.
   */
  onDone: () => void;
}

export function CustomerForm({ customer, referrer, wholesale, onDone }: Props) {
  const t = useT();
  const form = useForm(() => customerFormModel(customer));
  // The referrer in the form is renamed because the prop of the same name holds the saved one. The
  // form's value is undefined until it is touched in this edit.
  const { name, phone, altPhone, gstin, kind, discountBp, referrer: chosenReferrer } = form.values;
  // The source reads the customer again and passes it through the same customerFormModel as the
  // starting values, so both have the same shape and can be compared field by field. A change to
  // the model therefore has to suit both uses.
  const save = usePosting(() => updateCustomer(customer.id, customerChanges(form.values, wholesale)), {
    inline: true,
    endsForm: true,
    source: form.record(async () => customerFormModel((await readAgain(customerQuery(customer.id))).customer)),
    success: t('common.saved'),
    refresh: [['customers']],
    onSuccess: onDone,
  });

  // Follows the kind chosen in the form, not the saved one, so the term fields appear or vanish as
  // soon as the chip changes. customerChanges sends the terms under the same condition; keep the
  // two in step, or fields could be shown whose values are not sent.
  const hasTerms = wholesale && kind === 'WHOLESALE';
  // An empty GSTIN is allowed, because the field is optional. A partly typed one counts as bad and
  // blocks saving.
  const gstinBad = gstin !== '' && !isValidGstin(gstin);
  // An empty discount counts as 0. Exactly 10,000 passes and 10,001 does not. The check applies
  // only while the terms are shown, so a value in a hidden field cannot block the save;
  // customerChanges leaves it out then.
  const discountBad = hasTerms && (discountBp ?? 0) > 10_000;
  // A name of spaces alone is refused, since customerChanges trims it and would send an empty one.
  const canSave = name.trim() !== '' && !isShortPhone(phone) && !isShortPhone(altPhone) && !gstinBad && !discountBad;
  const optional = (label: string) => `${label} (${t('common.optional')})`;

  // The state cannot be chosen by hand while a GSTIN is filled in, as typedGstin sets the form
  // from what is typed there. In the referrer picker, undefined falls back to the saved referrer,
  // while null means it was cleared and must stay empty; a plain ?? on the form's value would
  // bring the old one back. Picking the customer as their own referrer is ignored, but clearing
  // still gets through, because an undefined id differs from the customer's id.
  return (
    <SectionCard title={t('customers.profile.editTitle')}>
      <FieldGrid columns={3} minWidth={240}>
        {wholesale && (
          <FullRow>
            <ChoiceChips
              label={t('customers.kind.label')}
              options={toOptions(CUSTOMER_KINDS, (each) => t(`customers.kind.${each}`))}
              value={form.values.kind}
              // Who was in retail so far has no rate basis of their own, and parties start on the wholesale rate.
              onChange={(kind) => form.set(customer.kind === 'WHOLESALE' ? { kind } : { kind, rateBasis: 'WSP' })}
            />
          </FullRow>
        )}
        <TextInput label={t('common.name')} required autoFocus maxLength={120} {...form.field('name')} />
        <PhoneInput label={t('common.mobile')} {...form.field('phone')} />
        <PhoneInput label={t('customers.profile.altPhone')} {...form.field('altPhone')} />
        <TextInput label={t('common.address')} maxLength={300} {...form.field('address')} />
        <TextInput label={t('customers.city')} maxLength={80} {...form.field('city')} />
        <OptionSelect
          label={t('customers.profile.state')}
          options={withEmpty(t('common.none'), STATE_OPTIONS)}
          disabled={gstin !== ''}
          {...form.field('stateCode')}
        />
        <CapitalsInput
          label={optional(t('customers.profile.gstin'))}
          clean={capitalsAndDigits(15)}
          value={gstin}
          onChange={(typed) => form.set(typedGstin(typed))}
          error={gstinBad}
          helperText={t(gstinBad ? 'customers.profile.gstinBad' : 'customers.profile.gstinHelp')}
        />
        <DateField look="back" label={t('customers.profile.dob')} clearable {...form.field('dob')} />
        <CustomerPicker
          label={optional(t('customers.profile.referredBy'))}
          value={chosenReferrer === undefined ? (referrer ?? null) : chosenReferrer}
          onChange={(picked) => picked?.id !== customer.id && form.set({ referrer: picked })}
        />
        {hasTerms && (
          <>
            <RupeeField
              label={t('customers.profile.creditLimit')}
              helperText={t('customers.profile.creditLimitHelp')}
              {...form.field('creditLimit')}
            />
            <IntegerField
              label={t('customers.profile.creditDays')}
              helperText={t('customers.profile.creditDaysHelp')}
              max={365}
              suffix={t('common.days')}
              {...form.field('creditDays')}
            />
            <PercentField label={t('customers.profile.discount')} error={discountBad} {...form.field('discountBp')} />
            <OptionSelect
              label={t('customers.profile.rateBasis')}
              options={toOptions(RATE_BASES, (basis) => t(`customers.rateBasis.${basis}`))}
              {...form.field('rateBasis')}
            />
          </>
        )}
        <FullRow>
          <TextInput label={t('common.notes')} multiline minRows={2} maxLength={300} {...form.field('notes')} />
        </FullRow>
        <FullRow>
          <SwitchField label={t('customers.profile.waOptIn')} {...form.field('whatsappOptIn')} />
          <ErrorAlert error={save.error} />
          <ButtonRow end>
            <LeaveButton posting={save} onLeave={onDone} />
            <Button variant="contained" disabled={!canSave} loading={save.busy} onClick={() => void save.run()}>
              {t('common.save')}
            </Button>
          </ButtonRow>
        </FullRow>
      </FieldGrid>
    </SectionCard>
  );
}
