/*
 * Defines the draft behind the intake form, how it is first filled and how it becomes a request.
 * While editing, blanks are empty strings and money rows stay as typed, so the inputs can bind to
 * them directly. Turning blanks into null and cleaning the rows is left to jobRequestOf.
 */
import type { Claim } from '@mirvo/domain/api/claims.ts';
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { NewRepairRequest } from '@mirvo/domain/api/repair.ts';
import { istDatePlusDays } from '@mirvo/domain/dates.ts';
import type { RepairPairType } from '@mirvo/domain/repair.ts';
import { cleanPaymentRows, newPaymentRow, type PaymentRow } from '#topics/payments/paymentRows.ts';
import { repairServicesPayload, type ServiceRow } from '#topics/repair/serviceRows.ts';
import { blankToNull } from '#ui/typedText.ts';
import { parseRepairAssignee } from '../assignee.ts';

export interface JobDraft {
  claimId?: string;
  customer: Customer | null;
  pairType: RepairPairType | '';
  /**
   * Sent as the pair type only when pairType is empty; a chosen type wins over text left here.
   */
  otherType: string;
  brand: string;
  colour: string;
  size: string;
  conditionNotes: string;
  photos: string[];
  services: ServiceRow[];
  underWarranty: boolean;
  promisedDate: string;
  assignee: string;
  advance: PaymentRow[];
  estimateTotal: number | null;
  /**
   * Starts as true, but is sent only when the shop charges GST.
   */
  chargeGst: boolean;
  notes: string;
}

/**
 * The mere presence of a claim turns the warranty on. Its brand is cut to 60 characters, so one of
 * 75 loses the last 15, while colour and size are copied whole. The advance starts with one fresh
 * row.
 */
export function openingDraft(customer: Customer | null, claim?: Claim): JobDraft {
  return {
    claimId: claim?.id,
    customer,
    pairType: '',
    otherType: '',
    brand: claim?.brand?.slice(0, 60) ?? '',
    colour: claim?.colour ?? '',
    size: claim?.size ?? '',
    conditionNotes: '',
    photos: [],
    services: [],
    underWarranty: claim !== undefined,
    promisedDate: istDatePlusDays(2),
    assignee: '',
    advance: [newPaymentRow()],
    estimateTotal: null,
    chargeGst: true,
    notes: '',
  };
}

/** Nothing until there is a customer, and some work or a problem noted. Money typed before the job was made free is dropped. */
export function jobRequestOf(draft: JobDraft, chargesGst: boolean): Omit<NewRepairRequest, 'id'> | null {
  const { customer, claimId, photos, services, underWarranty } = draft;
  if (!customer || (services.length === 0 && !blankToNull(draft.conditionNotes))) return null;
  const advance = cleanPaymentRows(draft.advance);
  // The last spread has two exclusive forms: a warranty job sends the flag with neither estimate
  // nor advance, a paid job sends those two and no flag. An advance with no rows left after
  // cleaning becomes undefined, not an empty list.
  return {
    customerId: customer.id,
    claimId,
    brand: blankToNull(draft.brand),
    pairType: draft.pairType || blankToNull(draft.otherType),
    colour: blankToNull(draft.colour),
    size: blankToNull(draft.size),
    conditionNotes: blankToNull(draft.conditionNotes),
    photos: photos.length > 0 ? photos : null,
    services: repairServicesPayload(services, underWarranty),
    promisedDate: blankToNull(draft.promisedDate),
    notes: blankToNull(draft.notes),
    chargeGst: chargesGst ? draft.chargeGst : undefined,
    ...parseRepairAssignee(draft.assignee),
    ...(underWarranty
      ? { underWarranty }
      : { estimateTotal: draft.estimateTotal ?? undefined, advance: advance.length > 0 ? advance : undefined }),
  };
}
