import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { RepairEvent, RepairJob, RepairPayment } from '@mirvo/domain/api/repair.ts';
import type { PricingSettings } from '@mirvo/domain/salePricing.ts';
import { collection } from '#core/collection.ts';

/** Repair of footwear and leather goods, as GST classes and taxes it. */
export const REPAIR_SAC = '998721';
export const REPAIR_GST_BP = 1800;

/** What depends on today's date is worked out when the job is read. A job earns its `total` on the day it is closed. */
export interface StoredRepairJob extends Omit<RepairJob, 'balance' | 'overdue' | 'unclaimed' | 'readyDays'> {
  customerId: string;
  /** What the shop was to the tax office when it took the pair in. Older jobs lack it. */
  gstMode?: PricingSettings['gstMode'];
  customerName: string;
  readyDate: string | null;
  payments: (RepairPayment & { payments: Payment[] })[];
  events: RepairEvent[];
}

export const repairJobs = collection<StoredRepairJob>('repairJobs', {
  what: 'repair',
  indexes: ['status', 'date', 'customerId', 'number'],
});
