/*
 * Describes the money side of wholesale trade: receipts from parties, payouts to agents, cheques
 * and agents' commission. Incoming data passes through the zod schemas, which trim and limit it,
 * and the request types are inferred from them, so a changed schema changes its type too. Answers
 * are plain interfaces, which check nothing at run time. Receipts extend the payout schema and a
 * bounce extends the cheque step, so a field added to a base reaches both.
 */
import { z } from 'zod';
import { CHEQUE_STATUSES, type ChequeStatus } from '../../wholesale.ts';
import { basisPoints, bookDate, id, isoDate, optionalText, paise, requiredText } from '../fields.ts';
import { payment } from '../payments.ts';
import type { LedgerNote, Period } from './parties.ts';

/**
 * Trimming comes before the limit, so outer spaces do not count towards the 200. A blank note
 * parses to the empty text, not to undefined.
 */
const note = z.string().trim().max(200).optional();

/**
 * At least one payment is needed and at most ten pass, for receipts as well, since they extend
 * this schema.
 */
export const payoutRequest = z.object({ id, payments: z.array(payment).min(1).max(10), date: bookDate, note });
export type AgentPayout = z.infer<typeof payoutRequest>;

export const receiptRequest = payoutRequest.extend({
  customerId: id,
  /** What these leave over clears the oldest due bills. */
  allocations: z
    .array(z.object({ invoiceId: id, amount: paise.min(1) }))
    .max(1000)
    .optional(),
});
export type WholesaleReceipt = z.infer<typeof receiptRequest>;

export interface SavedVoucher {
  number: string;
  total: number;
}

export const receiptListQuery = z.object({ customerId: id });

/** `invoiceNo` is "OPENING" for the opening balance. */
export interface ReceiptAllocation {
  invoiceNo: string;
  amount: number;
}

export interface ReceiptRow extends LedgerNote {
  id: string;
  number: string;
  date: string;
  amount: number;
  chequeNo?: string | null;
  bounced: boolean;
  cancelled: boolean;
  allocations: ReceiptAllocation[];
}

export const chequeRequest = z.object({
  id,
  customerId: id,
  chequeNo: requiredText(20).regex(/^[A-Za-z0-9]+$/),
  bank: z.string().trim().max(80).optional(),
  chequeDate: bookDate,
  amount: paise.min(1),
  note,
});
export type ChequeRequest = z.infer<typeof chequeRequest>;

/**
 * Moving a cheque on needs only the day on which it happened.
 */
export const chequeStepRequest = z.object({ date: bookDate });
/**
 * The charge has no minimum of 1 here, unlike the amount of a cheque or an allocation.
 */
export const bounceRequest = chequeStepRequest.extend({ charge: paise, note });
export type BounceRequest = z.infer<typeof bounceRequest>;

/**
 * Each filter may be left out by itself; `from` and `to` are not compared with each other here.
 */
export const chequeListQuery = z.object({
  customerId: id.optional(),
  status: z.enum(CHEQUE_STATUSES).optional(),
  from: isoDate.optional(),
  to: isoDate.optional(),
});

export interface WholesaleCheque {
  id: string;
  customerId: string;
  chequeNo: string;
  bank?: string | null;
  chequeDate: string;
  amount: number;
  status: ChequeStatus;
  bounceCharge: number;
  receiptNo?: string | null;
  note?: string | null;
}

export interface ChequeRow extends WholesaleCheque {
  customerName: string;
  /** Post-dated, and its date has come. */
  dueForDeposit: boolean;
  daysToDate: number;
}

export interface ChequeList {
  rows: ChequeRow[];
  /** Whatever the status asked for; only for staff who may see totals. */
  totals?: { pdc: number; inHand: number; deposited: number; cleared: number; bounced: number } | null;
}

/**
 * Parsing fills in `brandCommission` as {} and `active` as true, so code behind the schema cannot
 * tell an omitted field from one sent with that value.
 */
export const saveAgentRequest = z.object({
  name: z.string().trim().max(120),
  phone: optionalText(15),
  city: optionalText(80),
  /** On the value of the pairs before GST. */
  commissionBp: basisPoints,
  /** By brand id, in place of `commissionBp`. */
  brandCommission: z.record(id, basisPoints).default({}),
  active: z.boolean().default(true),
  notes: optionalText(300),
});
export type SaveAgentRequest = z.output<typeof saveAgentRequest>;

/**
 * Builds on the parsed form of the request, so `active` and `brandCommission` are present here
 * even where the request left them out.
 */
export interface WholesaleAgent extends SaveAgentRequest {
  id: string;
}

export interface AgentRow extends WholesaleAgent {
  commission: { earned: number; paid: number; balance: number };
  parties: number;
  outstanding: number;
  overdue: number;
}

export interface AgentLedgerEntry {
  id: string;
  type: 'COMMISSION' | 'COMMISSION_REVERSAL' | 'CN_REVERSAL' | 'CN_CANCELLED' | 'PAYOUT';
  date: string;
  refNo?: string | null;
  party?: string | null;
  taxable: number;
  /** Above 0 the shop owes the agent more. */
  amount: number;
  balance: number;
}

export interface AgentStatement extends Period {
  agent: WholesaleAgent;
  opening: number;
  closing: number;
  totals: { sales: number; collected: number; earned: number; paid: number };
  rows: AgentLedgerEntry[];
  parties: {
    id: string;
    name: string;
    city?: string | null;
    outstanding: number;
    overdue: number;
    daysOverdue: number;
  }[];
  outstanding: number;
}
