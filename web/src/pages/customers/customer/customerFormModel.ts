/*
 * Converts between the customer record and the values the edit form holds. Inputs need strings, so
 * null becomes '' on the way in and blankToNull reverses it on the way out.
 */
import type { Customer, UpdateCustomerRequest } from '@mirvo/domain/api/customers.ts';
import type { CustomerRecord } from '#topics/customers/api.ts';
import { typedGstin } from '#ui/stateOptions.ts';
import { blankToNull } from '#ui/typedText.ts';

/**
 * The fields that may be null in the record. The name is not among them, as it must always be
 * filled.
 */
type TextField = 'phone' | 'altPhone' | 'address' | 'city' | 'stateCode' | 'gstin' | 'dob' | 'notes';

export interface CustomerFormValues
  extends
    Record<TextField, string>,
    Pick<CustomerRecord, 'name' | 'whatsappOptIn' | 'kind' | 'rateBasis'>,
    Record<'creditLimit' | 'creditDays' | 'discountBp', number | null> {
  /** Missing until the referrer is changed in this edit. */
  referrer?: Customer | null;
}

export function customerFormModel(customer: CustomerRecord): CustomerFormValues {
  const { name, whatsappOptIn, kind, rateBasis } = customer;
  // The GSTIN is spread after stateCode, so a state that typedGstin returns replaces the saved
  // one. A discount of 0 shows as an empty field, and customerChanges turns the empty field back
  // into 0.
  return {
    name,
    phone: customer.phone ?? '',
    altPhone: customer.altPhone ?? '',
    address: customer.address ?? '',
    city: customer.city ?? '',
    stateCode: customer.stateCode ?? '',
    ...typedGstin(customer.gstin ?? ''),
    dob: customer.dob ?? '',
    notes: customer.notes ?? '',
    whatsappOptIn,
    kind,
    rateBasis,
    creditLimit: customer.creditLimit ?? null,
    creditDays: customer.creditDays ?? null,
    discountBp: customer.discountBp || null,
  };
}

/** The kind and the terms of a party are sent only while the shop's wholesale line is on. */
export function customerChanges(form: CustomerFormValues, wholesale: boolean): UpdateCustomerRequest {
  const { whatsappOptIn, referrer, kind, creditLimit, creditDays, discountBp, rateBasis } = form;
  // An untouched referrer is left out of the request, while a cleared one is sent as null. For a
  // retail customer the kind may go out, but the terms do not.
  return {
    name: form.name.trim(),
    phone: blankToNull(form.phone),
    altPhone: blankToNull(form.altPhone),
    address: blankToNull(form.address),
    city: blankToNull(form.city),
    stateCode: blankToNull(form.stateCode),
    gstin: blankToNull(form.gstin),
    dob: blankToNull(form.dob),
    notes: blankToNull(form.notes),
    whatsappOptIn,
    ...(referrer !== undefined && { referredById: referrer?.id ?? null }),
    ...(wholesale && { kind }),
    ...(wholesale && kind === 'WHOLESALE' && { creditLimit, creditDays, discountBp: discountBp ?? 0, rateBasis }),
  };
}
