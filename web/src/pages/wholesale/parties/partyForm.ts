/*
 * Carries a party from its saved record to editable form values, checks those values, and builds
 * the save request from them. Text inputs need strings, so a missing value becomes an empty string
 * on the way in and blankToNull handles it on the way out. Numbers use null for an empty input.
 */
import type { SavePartyRequest, WholesaleParty } from '@mirvo/domain/api/wholesale/parties.ts';
import type { RATE_BASES } from '@mirvo/domain/customers.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import { isShortPhone } from '#ui/PhoneInput.tsx';
import { blankToNull } from '#ui/typedText.ts';

export interface PartyForm {
  name: string;
  phone: string;
  city: string;
  address: string;
  stateCode: string;
  gstin: string;
  pan: string;
  creditLimit: number | null;
  creditDays: number | null;
  rateBasis: (typeof RATE_BASES)[number];
  discountBp: number | null;
  agentId: string;
  notes: string;
  opening: number | null;
  openingDate: string;
  openingDue: string;
}

/** A new party starts in the shop's state. The opening balance always starts empty, which leaves it as it is. */
export function newPartyForm(shopStateCode: string, party?: WholesaleParty): PartyForm {
  // An existing party with no state stays blank here; falling back to the shop's state would write
  // that state onto the party at the next save. A discount of 0 becomes null, so the input shows
  // empty, and partyRequest turns null back into 0.
  return {
    name: party?.name ?? '',
    phone: party?.phone ?? '',
    city: party?.city ?? '',
    address: party?.address ?? '',
    stateCode: party ? (party.stateCode ?? '') : shopStateCode,
    gstin: party?.gstin ?? '',
    pan: party?.pan ?? '',
    creditLimit: party?.creditLimit ?? null,
    creditDays: party?.creditDays ?? null,
    rateBasis: party?.rateBasis ?? 'WSP',
    discountBp: party?.discountBp || null,
    agentId: party?.agentId ?? '',
    notes: party?.notes ?? '',
    opening: null,
    openingDate: '',
    openingDue: '',
  };
}

/**
 * True marks a field at fault. An empty GSTIN passes, and is checked only once something is typed;
 * a name of spaces alone fails.
 */
export function partyFaults({ name, phone, gstin }: PartyForm) {
  return {
    name: name.trim() === '',
    phone: isShortPhone(phone),
    gstin: gstin !== '' && !isValidGstin(gstin),
  };
}

/**
 * The opening balance and its two dates are left out of this request, so a caller that saves them
 * has to read them from the form itself.
 */
export function partyRequest(form: PartyForm): SavePartyRequest {
  return {
    name: form.name.trim(),
    phone: blankToNull(form.phone),
    city: blankToNull(form.city),
    address: blankToNull(form.address),
    stateCode: blankToNull(form.stateCode),
    gstin: blankToNull(form.gstin),
    pan: blankToNull(form.pan),
    creditLimit: form.creditLimit,
    creditDays: form.creditDays,
    rateBasis: form.rateBasis,
    discountBp: form.discountBp ?? 0,
    agentId: blankToNull(form.agentId),
    notes: blankToNull(form.notes),
  };
}
