/*
 * Checks the requests that carry a repair job from booking to delivery or cancelling, and types
 * the job, its money and its history. A job is booked with its services and perhaps an advance;
 * later requests assign it, replace its services, add advances and close it with payments or a
 * refund. No schema here looks at the job's present status. The answers reuse parsed request
 * types, so a changed request field can change `RepairJob` too.
 */
import { z } from 'zod';
import { REPAIR_STATUSES, type RepairStatus } from '../repair.ts';
import { bookDate, id, optionalText, orNull, paise, queryCount, requiredText, storedFile } from './fields.ts';
import type { MessageSendRequest } from './messages.ts';
import { payment, type Payment } from './payments.ts';
import type { ShopSettings } from './shop.ts';

/** Work that is not in the shop's list has no code. */
export const repairServiceRows = z
  .array(z.object({ code: optionalText(40), name: z.string().trim().max(80), charge: paise }))
  .max(100);
export type RepairServiceRow = z.output<typeof repairServiceRows>[number];
/**
 * The list as it is sent, before parsing trims the names. `RepairServiceRow` is one row after
 * parsing.
 */
export type RepairServicesPayload = z.input<typeof repairServiceRows>;

export type RepairService = ShopSettings['repairServices'][number];

/**
 * Shared by advance, delivery and refund, where paying nothing is normal: a list that is left out
 * becomes an empty one, so the code after parsing needs no check for undefined.
 */
const payments = z.array(payment).max(10).default([]);

/**
 * Also the base of `newRepairRequest`, so a field added here is accepted at booking as well, and
 * through `RepairAssignee` it becomes part of `RepairJob`.
 */
export const assignRepairRequest = z.object({ assignedStaffId: orNull(id), karigarId: orNull(id) });
export type AssignRepairRequest = z.input<typeof assignRepairRequest>;
export type RepairAssignee = z.output<typeof assignRepairRequest>;

export const newRepairRequest = assignRepairRequest.extend({
  id,
  customerId: id,
  pairType: optionalText(40),
  brand: optionalText(60),
  colour: optionalText(40),
  size: optionalText(10),
  conditionNotes: optionalText(300),
  photos: orNull(z.array(storedFile).max(4)),
  services: repairServiceRows,
  estimateTotal: orNull(paise),
  promisedDate: orNull(bookDate),
  underWarranty: z.boolean().default(false),
  claimId: orNull(id),
  chargeGst: z.boolean().default(true),
  notes: optionalText(300),
  advance: payments,
});
export type NewRepairRequest = z.input<typeof newRepairRequest>;
export type NewRepair = z.output<typeof newRepairRequest>;

/**
 * Carries the list of services and nothing else, so other details of a job cannot be changed with
 * it.
 */
export const editRepairRequest = z.object({ services: repairServiceRows });

/**
 * Does not use the shared `payments`, because an advance without money makes no sense: at least
 * one payment is required, and there is no default.
 */
export const repairAdvanceRequest = z.object({
  id,
  payments: z.array(payment).min(1).max(10),
  note: optionalText(200),
  date: bookDate.optional(),
});
export type RepairAdvanceRequest = z.input<typeof repairAdvanceRequest>;

/**
 * Money can go either way at delivery: `payments` is taken and `refund` is given back. An empty
 * object passes, and both become empty lists.
 */
export const deliverRepairRequest = z.object({ payments, refund: payments });
export type DeliverRepairRequest = z.input<typeof deliverRepairRequest>;

export const cancelRepairRequest = z.object({ reason: requiredText(200), refund: payments });
export type CancelRepairRequest = z.input<typeof cancelRepairRequest>;

/**
 * `CANCELLED` is added beside the repair statuses, so cancelled jobs can be asked for by name.
 * `list` is a separate filter, and the schema allows it together with a status.
 */
export const repairListQuery = z.object({
  q: optionalText(200),
  status: z.enum([...REPAIR_STATUSES, 'CANCELLED']).optional(),
  list: z.enum(['overdue', 'unclaimed']).optional(),
  customerId: id.optional(),
  pageSize: queryCount(100, 500),
});
export type RepairListFilter = z.input<typeof repairListQuery>;

export const findRepairQuery = z.object({ q: requiredText(200) });

export interface RepairJob
  extends
    RepairAssignee,
    Pick<NewRepair, 'id' | 'pairType' | 'brand' | 'colour' | 'size' | 'conditionNotes' | 'notes'> {
  number: string;
  date: string;
  status: RepairStatus;
  customerName: string | null;
  customerPhone: string | null;
  /**
   * A list even for a job without photos, although the booking request may send null.
   */
  photos: string[];
  services: RepairServiceRow[];
  underWarranty: boolean;
  claimId: string | null;
  claimNo: string | null;
  estimateTotal: number | null;
  /** The charges; of a cancelled job, the part of the advance that the shop kept. */
  total: number;
  advanceTotal: number;
  /** To take at delivery, or, below 0, to give back. A closed job has none. */
  balance: number;
  /** INCLUSIVE when the charges include GST. */
  taxMode: string;
  gstRateBp: number;
  promisedDate: string | null;
  overdue: boolean;
  unclaimed: boolean;
  readyDays: number | null;
  notifiedOn: string | null;
  deliveredDate: string | null;
  cancelledDate: string | null;
  cancelReason: string | null;
  assignedName: string | null;
}

export interface RepairPayment {
  id: string;
  kind: 'ADVANCE' | 'BALANCE' | 'REFUND';
  date: string;
  payments: Pick<Payment, 'mode' | 'amount'>[];
  /** Below 0 for money given back. */
  amount: number;
  staffName: string;
  note: string | null;
}

export interface RepairEvent {
  toStatus: RepairStatus;
  note: string | null;
  staffName: string;
  createdAt: string;
}

export interface RepairJobView {
  job: RepairJob;
  payments: RepairPayment[];
  events: RepairEvent[];
  /** The message that tells the customer to collect the pair. */
  messageParams?: MessageSendRequest | null;
}

export interface RepairJobList {
  rows: RepairJob[];
}

/**
 * Finding a job gives its `id` and no more, so the job itself has to be loaded after it.
 */
export type FoundRepairJob = Pick<RepairJob, 'id'>;

export interface RepairSummary {
  lineOn: boolean;
  /**
   * `Record` requires a number for each status, so one without jobs needs a 0 and may not be left
   * out.
   */
  counts: Record<RepairStatus, number>;
  overdue: number;
  unclaimed: number;
  dueToday: number;
  unclaimedDays: number;
  services: RepairService[];
}
