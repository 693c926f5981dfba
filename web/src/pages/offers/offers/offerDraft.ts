/*
 * Turns a saved offer, or nothing, into the values an edit form holds, and turns those values back
 * into the request that saves them. offerDraft lays the offer over a set of defaults and works out
 * whether a percentage or an amount is in use. valueTypeOf then settles which of the two counts
 * for the current kind, and offerBody relies on its answer to decide what to send and what to
 * blank. Values typed for another kind stay in the draft, so switching the kind back and forth
 * loses nothing until the save.
 */
import type { Offer, OfferFields, SaveOfferRequest } from '@mirvo/domain/api/offers.ts';
import type { OfferKind, OfferScope } from '@mirvo/domain/offerTerms.ts';
import { blankToNull } from '#ui/typedText.ts';

/**
 * Says which value a kind is measured by. 'either' hands the decision to the draft's choice; for
 * the other kinds valueTypeOf ignores that choice.
 */
export const OFFER_VALUE_TYPES: Record<OfferKind, 'percent' | 'amount' | 'either'> = {
  PERCENT_OFF: 'percent',
  AMOUNT_OFF: 'amount',
  FIXED_PRICE: 'amount',
  BUY_X_GET_Y: 'percent',
  SECOND_PAIR_PERCENT: 'percent',
  COMBO: 'either',
  BILL_VALUE: 'either',
};

/**
 * One shared object, used as the default scope and as the fallback combo scope. Replace it rather
 * than changing it in place, or later drafts would start with the change.
 */
export const WHOLE_SHOP: OfferScope = { type: 'ALL', ids: [] };

/** Holds every value that was typed, also those that the chosen kind does not use. */
export interface OfferDraft extends OfferFields {
  /** For the kinds that take either a percentage or an amount. */
  choice: 'percent' | 'amount';
}

/**
 * Also lies beneath a saved offer in offerDraft, so a key missing from the offer gets its value
 * here, while a null in the offer stays null.
 */
const newOfferDraft: OfferFields = {
  name: '',
  kind: 'PERCENT_OFF',
  scope: WHOLE_SHOP,
  comboScope: null,
  valueBp: null,
  amount: null,
  buyQty: 1,
  getQty: 1,
  minQty: null,
  minBillValue: null,
  maxDiscount: null,
  startDate: null,
  endDate: null,
  days: null,
  fromTime: null,
  toTime: null,
  priority: 0,
  stackable: false,
  active: true,
  couponOnly: false,
  notes: null,
};

export function offerDraft(offer?: Offer): OfferDraft {
  if (!offer) return { ...newOfferDraft, choice: 'percent' };
  // offerBody spreads the draft into the request, so these three would be sent back with a save if
  // they stayed in it.
  const { state, createdAt, updatedAt, ...fields } = offer;
  // The choice is not stored, so it is derived from the amount: an offer with amount 9950 opens as
  // 'amount', one with null or 0 as 'percent'.
  return { ...newOfferDraft, ...fields, choice: offer.amount ? 'amount' : 'percent' };
}

/**
 * For COMBO with choice 'amount' the answer is 'amount'; for PERCENT_OFF with the same choice it
 * is still 'percent'.
 */
export function valueTypeOf({ kind, choice }: OfferDraft): OfferDraft['choice'] {
  const type = OFFER_VALUE_TYPES[kind];
  return type === 'either' ? choice : type;
}

/** What the kind does not use is sent as null, so that no hidden value changes a bill. */
export function offerBody(draft: OfferDraft): SaveOfferRequest {
  // The choice exists only for the form and is dropped from the request. The overrides below must
  // follow the spread of the remaining fields, or the typed values would win over the nulls.
  const { choice, ...fields } = draft;
  const { kind } = draft;
  return {
    ...fields,
    name: draft.name.trim(),
    notes: blankToNull(draft.notes ?? ''),
    valueBp: valueTypeOf(draft) === 'percent' ? draft.valueBp : null,
    amount: valueTypeOf(draft) === 'amount' ? draft.amount : null,
    buyQty: kind === 'BUY_X_GET_Y' ? draft.buyQty : null,
    getQty: kind === 'BUY_X_GET_Y' ? draft.getQty : null,
    comboScope: kind === 'COMBO' ? (draft.comboScope ?? WHOLE_SHOP) : null,
    minBillValue: kind === 'BILL_VALUE' ? draft.minBillValue : null,
    startDate: draft.startDate || null,
    endDate: draft.endDate || null,
    days: draft.days?.length ? draft.days : null,
    fromTime: draft.fromTime || null,
    toTime: draft.toTime || null,
  };
}
