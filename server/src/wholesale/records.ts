import type { DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import type { LineItem } from '@mirvo/domain/api/journals.ts';
import type { Packing, TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';
import type { OddSizeLot, WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import type { BillMade, PickedLine, WholesaleChallan, WholesaleOrder } from '@mirvo/domain/api/wholesale/documents.ts';
import type { ReceiptAllocation, WholesaleAgent, WholesaleCheque } from '@mirvo/domain/api/wholesale/money.ts';
import type { PartyRateRule } from '@mirvo/domain/api/wholesale/parties.ts';
import type { HsnSummaryRow } from '@mirvo/domain/billCalculator.ts';
import type { Pack } from '@mirvo/domain/wholesale.ts';
import { collection } from '#core/collection.ts';
import type { CommissionRates } from './commission.ts';

/** What a party has beyond its customer record, under the customer's id. */
export interface PartyTerms {
  id: string;
  pan: string | null;
  agentId: string | null;
  rates: PartyRateRule[];
}

export const partyTerms = collection<PartyTerms>('partyTerms');

/** Pairs of one size as they were entered. The first item of a set, carton or lot carries its note. */
export interface TradeItem extends LineItem {
  rate: number;
  qty: number;
  hsn: string | null;
  pack: Pack;
  note: string | null;
  /** On the sticker, for pairs that have left, and what they cost then. Older challans lack them. */
  mrp?: number;
  cost?: number;
}

export interface Goods {
  items: TradeItem[];
  sets: number;
  cartonIds: string[];
  lotIds: string[];
}

/** What a wholesale bill has beyond its record in `invoices`, under the invoice's id. */
export interface WholesaleBill {
  id: string;
  goods: Goods;
  packing: Packing;
  hsn: HsnSummaryRow[];
  transport: TransportDetails | null;
  /** The party's agent and their rates on the day of the bill. */
  agentId: string | null;
  commissionRates: CommissionRates;
  commission: number;
  order: { id: string; number: string } | null;
  challan: { id: string; number: string } | null;
}

export const wholesaleBills = collection<WholesaleBill>('wholesaleBills', { indexes: ['agentId'] });

/** An order or a challan keeps what each of its bills took, so that cancelling one opens those pairs again. */
export interface Billable {
  goods: Goods;
  invoices: (BillMade & { lines: PickedLine[] })[];
  customer: DocumentCustomer;
  customerName: string;
}

export type StoredOrder = Omit<Required<WholesaleOrder>, 'invoices' | 'customer'> & Billable & { advance: number };
export type StoredChallan = Omit<Required<WholesaleChallan>, 'invoices' | 'customer'> &
  Billable & { returned: PickedLine[] };

export const salesOrders = collection<StoredOrder>('salesOrders', { what: 'order', indexes: ['customerId', 'status'] });
export const challans = collection<StoredChallan>('challans', { what: 'challan', indexes: ['customerId', 'status'] });

export interface StoredAllocation extends ReceiptAllocation {
  invoiceId: string;
}

/** The bills that a receipt cleared. Its money is in the customer ledger and the day book; a cheque's has the cheque's id. */
export const partyReceipts = collection<{ id: string; customerId: string; allocations: StoredAllocation[] }>(
  'partyReceipts',
  { indexes: ['customerId'] },
);

export type StoredCheque = Required<WholesaleCheque> & {
  /** When it reached its status. */
  statusDate: string;
  /** The bill that it paid at once, under which its money is booked. */
  invoiceId?: string;
};

export const cheques = collection<StoredCheque>('cheques', { what: 'cheque', indexes: ['customerId'] });

export const agents = collection<WholesaleAgent>('agents', { what: 'agent' });

export const agentPayouts = collection<{
  id: string;
  agentId: string;
  number: string;
  date: string;
  createdAt: string;
  total: number;
}>('agentPayouts', { indexes: ['agentId'] });

export interface StoredCarton extends WholesaleCarton {
  articleId: string;
}

export const cartons = collection<StoredCarton>('cartons', { what: 'carton', indexes: ['barcode', 'articleId'] });

export const lots = collection<OddSizeLot>('lots', { what: 'lot', indexes: ['articleId'] });
