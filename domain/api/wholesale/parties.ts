import { z } from 'zod';
import { PARTY_RATE_SCOPES, type AgeingBucket, type RateSource } from '../../wholesale.ts';
import { createCustomerRequest, type Customer, type CustomerBalances } from '../customers.ts';
import { basisPoints, bookDate, dateRange, id, optionalText, orNull, paise, queryFlag } from '../fields.ts';
import type { JournalEntry } from '../journals.ts';
import type { Sent } from '../sent.ts';
import type { Shop } from '../shop.ts';
import type { DocumentParty } from './bills.ts';

export type Period = z.infer<typeof dateRange>;

export const savePartyRequest = createCustomerRequest
  .pick({
    phone: true,
    city: true,
    address: true,
    stateCode: true,
    gstin: true,
    creditLimit: true,
    creditDays: true,
    rateBasis: true,
    discountBp: true,
    notes: true,
  })
  .extend({
    name: z.string().trim().max(120),
    pan: optionalText(10),
    agentId: orNull(id),
    /** Makes this retail customer the new party. Sent only where a refusal has named them. */
    customerId: id.optional(),
  });
export type SavePartyRequest = z.output<typeof savePartyRequest>;

/** A shop that buys in bulk: a customer of the kind WHOLESALE. */
export interface WholesaleParty extends Customer {
  pan?: string | null;
  agentId?: string | null;
}

export const openingRequest = z.object({ amount: paise, date: bookDate.optional(), dueDate: bookDate.optional() });
export type OpeningRequest = z.infer<typeof openingRequest>;

const partyRateRule = z.object({
  scope: z.enum(PARTY_RATE_SCOPES),
  refId: id,
  discountBp: orNull(basisPoints),
  /** A special rate per pair, for an article only, in place of a discount. */
  rate: orNull(paise),
});
export type PartyRateRule = z.output<typeof partyRateRule>;

export const partyRatesRequest = z.object({ rates: z.array(partyRateRule).max(2000) });

export interface PartyRateRow extends Sent<PartyRateRule> {
  name: string;
  articleNo?: string | null;
  wsp?: number | null;
  mrp?: number | null;
}

export const partyRateQuery = z.object({ customerId: id, articleIds: z.string().max(4000) });

/** One colour and size that an article is made in, as this party would buy it. */
export interface PartyRateCell {
  colour: string;
  size: string;
  stock: number;
  rate: number;
  basis: RateSource;
  discountBp?: number | null;
  mrp?: number | null;
  lastRate?: { rate: number; date: string } | null;
  /** Only for staff who may see cost. */
  marginBp?: number | null;
}

export interface OpenBill {
  invoiceId: string;
  number?: string | null;
  /** The party's opening balance, which has no bill behind it. */
  opening: boolean;
  date: string;
  dueDate: string;
  daysOverdue: number;
  credit: number;
  received: number;
  adjusted: number;
  outstanding: number;
}

export interface Ageing extends Record<AgeingBucket, number> {
  /** The part of the balance that no bill holds: charges above 0, money paid ahead below. */
  onAccount: number;
  total: number;
  overdue: number;
  /** Of the oldest late bill. */
  daysOverdue: number;
}

export interface PartyOutstanding {
  /** Oldest due first. A bill of which a part is due earlier has two rows. */
  bills: OpenBill[];
  balances: Pick<CustomerBalances, 'UDHAAR'>;
}

export interface PartyOverview extends PartyOutstanding {
  party: WholesaleParty;
  balances: CustomerBalances;
  ageing: Omit<Ageing, 'total'>;
  /** The party's own, or else the shop's. */
  creditDays: number;
  /** Credit left under the limit; null without a limit. */
  available?: number | null;
  agent?: { id: string; name: string; commissionBp: number } | null;
  rates: PartyRateRow[];
}

export const partyListQuery = z.object({ q: optionalText(200), agentId: id.optional(), onlyDue: queryFlag });

export interface PartyRow extends Pick<
  WholesaleParty,
  'id' | 'name' | 'phone' | 'city' | 'stateCode' | 'gstin' | 'agentId' | 'rateBasis' | 'discountBp' | 'creditLimit'
> {
  agentName?: string | null;
  creditDays: number;
  outstanding: number;
  advance: number;
  creditNote: number;
  available?: number | null;
  overLimit: boolean;
  overdue: number;
  daysOverdue: number;
  openBills: number;
  lastBillDate?: string | null;
}

export interface PartyList {
  rows: PartyRow[];
  /** Only for staff who may see totals. */
  totals?: { outstanding: number; overdue: number; parties: number } | null;
}

export type StatementKind =
  | 'BILL'
  | 'RECEIPT'
  | 'CREDIT_NOTE'
  | 'OPENING'
  | 'CHEQUE_BOUNCE'
  | 'BOUNCE_CHARGE'
  | 'BILL_CANCELLED'
  | 'RECEIPT_CANCELLED'
  | 'CREDIT_NOTE_CANCELLED'
  | 'REFUND'
  | 'OTHER';

export type LedgerNote = Pick<JournalEntry, 'note' | 'noteCode' | 'noteParams'>;

export interface PartyStatementEntry extends LedgerNote {
  id: string;
  date: string;
  kind: StatementKind;
  refNo?: string | null;
  debit: number;
  credit: number;
  balance: number;
}

export interface PartyStatement extends Period {
  party: DocumentParty & Sent<Pick<WholesaleParty, 'creditLimit' | 'creditDays'>>;
  /** Below 0 the shop holds money of the party. */
  opening: number;
  closing: number;
  rows: PartyStatementEntry[];
  totals: { debit: number; credit: number; billed: number; received: number };
  /** As of the period's end, like the open bills. */
  ageing: Ageing;
  openBills: OpenBill[];
  shop: Shop;
  language: string;
}
