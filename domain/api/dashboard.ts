import type { ShopLines } from './shop.ts';

// Any amount may be missing: the server sends each person only the figures that their rights allow.

export interface PeriodFigures {
  bills: number;
  pairs: number;
  returnedPairs: number;
  sales?: number | null;
  averageBill?: number | null;
  returns?: number | null;
  netSales?: number | null;
  profit?: number | null;
}

export interface DashboardAlert {
  code: string;
  count: number;
  pairs?: number | null;
  /** The page to open, for a code that the client does not know. */
  link?: string | null;
}

export interface TopSeller {
  id?: string | null;
  articleNo?: string | null;
  name?: string | null;
  pairs: number;
  value?: number | null;
}

export type DashboardPeriod = 'today' | 'month';

export interface LineSales {
  today: { bills: number; pairs: number; sales?: number | null };
  month: { pairs: number; sales?: number | null };
}

export interface DashboardSummary extends Record<DashboardPeriod, PeriodFigures> {
  date: string;
  isToday: boolean;
  /** The last 14 days, oldest first. */
  sparkline: { date: string; pairs: number; sales?: number | null }[];
  tenders?: { mode: string; amount: number }[] | null;
  cashInHand?: number | null;
  udhaar: { outstanding?: number | null; customers: number };
  supplierDues?: {
    balance?: number | null;
    suppliers: number;
    dueThisWeek?: number | null;
    overdue?: number | null;
  } | null;
  stock: { pairs: number; valueAtMrp?: number | null; valueAtCost?: number | null };
  alerts: DashboardAlert[];
  topArticles: Record<DashboardPeriod, TopSeller[]>;
  topBrands: Record<DashboardPeriod, TopSeller[]>;
  lostSales: { sizes: { size: string; count: number }[] };
  lines: ShopLines;
  retail?: LineSales | null;
  wholesale?:
    | (LineSales & {
        parties: number;
        outstanding?: number | null;
        overdueParties: number;
        overdue?: number | null;
        pendingOrders: number;
        approvalChallans: number;
      })
    | null;
  production?: { openOrders: number; lowMaterials: number } | null;
  repair?: {
    received: number;
    inWork: number;
    ready: number;
    dueToday: number;
    overdue: number;
    unclaimed: number;
  } | null;
  dayClosed: boolean;
  lastDayClose?: { date: string; closedByName?: string | null; difference?: number | null } | null;
}

/** Whether the shop can take sample data (POST /demo/seed), holds some, and can be rid of it (POST /demo/clear). */
export interface DemoStatus {
  status: 'IDLE' | 'RUNNING' | 'DONE' | 'FAILED';
  canSeed: boolean;
  seeded: boolean;
  isDemo: boolean;
  canClear: boolean;
}
