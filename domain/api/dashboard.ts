import type { ShopLines } from './shop.ts';

// Any amount may be missing: the server sends each person only the figures that their rights allow.

export interface PeriodFigures {
  bills: number;
  pairs: number;
  returnedPairs: number;
  sales?: number;
  averageBill?: number;
  returns?: number;
  netSales?: number;
  profit?: number;
}

export interface DashboardAlert {
  code: string;
  count: number;
  pairs?: number;
  /** The page to open, for a code that the client does not know. */
  link?: string;
}

export interface TopSeller {
  id: string | null;
  articleNo?: string;
  name?: string | null;
  pairs: number;
  value?: number;
}

export type DashboardPeriod = 'today' | 'month';

export interface LineSales {
  today: { bills: number; pairs: number; sales?: number };
  month: { pairs: number; sales?: number };
}

export interface DashboardSummary extends Record<DashboardPeriod, PeriodFigures> {
  date: string;
  isToday: boolean;
  /** The last 14 days, oldest first. */
  sparkline: { date: string; pairs: number; sales?: number }[];
  tenders?: { mode: string; amount: number }[];
  cashInHand?: number | null;
  udhaar: { outstanding?: number; customers: number };
  supplierDues?: { balance?: number; suppliers: number; dueThisWeek?: number | null; overdue?: number };
  stock: { pairs: number; valueAtMrp?: number; valueAtCost?: number };
  alerts: DashboardAlert[];
  topArticles: Record<DashboardPeriod, TopSeller[]>;
  topBrands: Record<DashboardPeriod, TopSeller[]>;
  lostSales: { sizes: { size: string; count: number }[] };
  lines: ShopLines;
  retail?: LineSales;
  wholesale?: LineSales & {
    parties: number;
    outstanding?: number;
    overdueParties: number;
    overdue?: number;
    pendingOrders: number;
    approvalChallans: number;
  };
  production?: { openOrders: number; lowMaterials: number };
  repair?: { received: number; inWork: number; ready: number; dueToday: number; overdue: number; unclaimed: number };
  dayClosed: boolean;
  lastDayClose: { date: string; closedByName: string | null; difference?: number } | null;
}

/** Whether the shop can take sample data (POST /demo/seed), holds some, and can be rid of it (POST /demo/clear). */
export interface DemoStatus {
  status: 'IDLE' | 'RUNNING' | 'DONE' | 'FAILED';
  canSeed: boolean;
  seeded: boolean;
  isDemo: boolean;
  canClear: boolean;
}
