/*
 * Defines the draft of a new claim, its empty start and the step from draft to request. The pair
 * is first reduced to the fields that identify it in the mode in force, then the complaint is
 * added. If either is missing the result is null, which the page uses to keep saving disabled.
 */
import type { NewClaimRequest } from '@mirvo/domain/api/claims.ts';
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { ClaimDefect } from '@mirvo/domain/claims.ts';
import type { ChosenPair } from '#topics/footwear/PairPicker.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import type { BillFinding } from './findClaimBill.ts';

/** Holds what was entered in both modes; only the mode in force is sent. */
export interface ClaimDraft {
  mode: 'withBill' | 'noBill';
  search: string;
  /**
   * Null until a search has answered, and set back to null when a new search starts.
   */
  finding: BillFinding | null;

  /**
   * From here to price the fields count only in noBill mode.
   */
  customer: Customer | null;
  pair: ChosenPair | null;
  articleName: string;
  brand: string;
  colour: string;
  size: string;
  billDate: string;
  price: number | null;

  /**
   * From here on the fields are sent in both modes.
   */
  defectType: ClaimDefect | null;
  description: string;
  photos: string[];
  supplierId: string;
}

export const EMPTY_CLAIM: ClaimDraft = {
  mode: 'withBill',
  search: '',
  finding: null,
  customer: null,
  pair: null,
  articleName: '',
  brand: '',
  colour: '',
  size: '',
  billDate: '',
  price: null,
  defectType: null,
  description: '',
  photos: [],
  supplierId: '',
};

/**
 * With a bill, both the loaded bill and a chosen line are needed, and only their two ids are sent;
 * customer, date and price typed in the other mode stay behind.
 */
function claimedPair({ mode, finding, pair, ...typed }: ClaimDraft): Partial<NewClaimRequest> | null {
  if (mode === 'withBill')
    return finding?.found === 'bill' && finding.lineId
      ? { invoiceId: finding.bill.id, invoiceLineId: finding.lineId }
      : null;
  // All three are optional and do not hold back the claim. A price of 0 is kept, since only null
  // becomes undefined.
  const sale = {
    customerId: typed.customer?.id,
    billDate: unlessBlank(typed.billDate),
    price: typed.price ?? undefined,
  };
  // A picked pair wins over typed words, which may still be in the draft.
  if (pair) return { ...sale, variantId: pair.variantId };
  const [articleName, brand, colour, size] = [typed.articleName, typed.brand, typed.colour, typed.size].map(
    unlessBlank,
  );
  // The article name is the one word field that is required: a brand and size alone give null.
  return articleName ? { ...sale, articleName, brand, colour, size } : null;
}

/** Nothing until the draft says which pair it is and what is wrong with it. */
export function claimRequestOf(draft: ClaimDraft): Omit<NewClaimRequest, 'id'> | null {
  const { defectType, description, photos, supplierId } = draft;
  const pair = claimedPair(draft);
  if (!pair || !defectType) return null;
  return {
    ...pair,
    defectType,
    description: unlessBlank(description),
    photos: photos.length > 0 ? photos : undefined,
    supplierId: unlessBlank(supplierId),
  };
}
