import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import type { OutboxEntry } from '#topics/offline/outboxEntry.ts';

/** A bill or an estimate that has just been saved. */
export interface SaleDone {
  kind: 'BILL' | 'ESTIMATE';
  id: string;
  number: string;
  total: number;
  change: number;
  offline: boolean;
  customerId: string | null;
  phone: string | null;
  customerName: string | null;
  /** What an offline bill is printed from. */
  entry?: OutboxEntry;
  /** What an estimate is printed from. A bill saved online needs neither: the server supplies its print. */
  estimate?: Estimate;
}
