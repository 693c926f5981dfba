/*
 * Ties each wholesale report's kind to the shape of its answer, in types alone, so nothing here
 * exists at run time. The keys of one interface serve as the list of kinds, and indexing it by a
 * kind gives the matching rows and totals. Fields that several reports share are kept in small
 * helper types that the rows are intersected with.
 */
import type { AgeingBucket, Pack } from '../../wholesale.ts';
import type { TransportDetails } from './bills.ts';
import type { OutsideGoods } from './documents.ts';
import type { Ageing } from './parties.ts';

/**
 * Shared by the sales reports by party and by agent; a field added here must be filled in by both.
 */
interface Sales {
  total: number;
  bills: number;
  pairs: number;
  taxable: number;
  outstanding: number;
  overdue: number;
}

interface ArticleName {
  articleId: string;
  articleNo: string;
  name: string;
}

/**
 * Picks the transport fields that the dispatch register shows. A name that `TransportDetails`
 * lacks fails to compile where the register picks it.
 */
type ShownTransport =
  | 'cartons'
  | 'transporter'
  | 'lrNo'
  | 'lrDate'
  | 'freight'
  | 'freightAmount'
  | 'vehicleNo'
  | 'destination';

/** The answer of each report, by its kind. A `profit` is there only for staff who may see cost. */
export interface WholesaleReports {
  'party-sales': {
    rows: (Sales & {
      customerId: string;
      party: string;
      city?: string | null;
      gst: number;
      profit?: number | null;
      agentName?: string | null;
    })[];
  };
  outstanding: {
    rows: { id: string; name: string; city?: string | null; ageing: Ageing; agentName: string | null }[];
    /**
     * One sum for each ageing bucket, plus these two; `overdue` and `daysOverdue` of the rows have
     * no total.
     */
    totals: Record<AgeingBucket | 'total' | 'onAccount', number>;
  };
  'agent-sales': {
    rows: (Sales & { agentId: string | null; agent: string | null; partiesBilled: number; commission: number })[];
  };
  'dispatch-register': {
    rows: (Pick<TransportDetails, ShownTransport> & {
      invoiceId: string;
      number: string;
      date: string;
      total: number;
      party: string;
      city?: string | null;
      pairs: number;
      /** A transporter took the goods, and their receipt has not been noted yet. */
      lrPending: boolean;
    })[];
  };
  'pending-orders': {
    rows: (ArticleName & {
      colour: string;
      pending: number;
      shortfall: number;
      sizes: { size: string; pending: number; shortfall: number }[];
    })[];
    totals: { pending: number; shortfall: number };
    orders: {
      id: string;
      number: string;
      party: string;
      date: string;
      expectedDate?: string | null;
      late: boolean;
      pairs: number;
      pending: number;
    }[];
  };
  'on-approval': OutsideGoods;
  'top-articles': {
    rows: (ArticleName & {
      brand?: string | null;
      pairs: number;
      taxable: number;
      parties: number;
      avgRate: number;
      profit?: number | null;
    })[];
  };
  'set-loose-mix': {
    /**
     * `shareBp` is in basis points: 2500 is a quarter.
     */
    rows: { pack: Pack; pairs: number; shareBp: number; taxable: number; bills: number }[];
    totals: { pairs: number; taxable: number };
  };
}

/**
 * Derived from the keys, so a report added above becomes a valid kind without a second list to
 * keep in step.
 */
export type WholesaleReportKind = keyof WholesaleReports;
