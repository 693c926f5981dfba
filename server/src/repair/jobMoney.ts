import { randomUUID } from 'node:crypto';
import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { RepairPayment } from '@mirvo/domain/api/repair.ts';
import { bookPayments, cashOf, requireCashWithinLimit, totalOf } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { repairJobs, type StoredRepairJob } from './records.ts';

/**
 * Books money taken or given back for a job, and answers the job with that entry. An advance stays with its job and
 * out of the customer's account, where a bill could spend it.
 */
export function bookJobMoney(
  shop: ShopContext,
  job: StoredRepairJob,
  kind: RepairPayment['kind'],
  payments: Payment[],
  { date = shop.today, note = null }: { date?: string; note?: string | null } = {},
): StoredRepairJob {
  const total = totalOf(payments);
  if (total === 0) return job;
  if (job.underWarranty) throw refusal('REPAIR_WARRANTY_NO_CHARGE');
  const goesOut = kind === 'REFUND';
  // As at the exchange desk: money handed out needs the owner's leave.
  if (goesOut && !shop.can('repair', 'approve')) shop.requireApproval('RETURN', { amount: total, number: job.number });
  if (!goesOut) requireCashWithinLimit(shop, date, job.customerId, cashOf(payments));
  bookPayments(
    shop,
    { refType: 'repair', refId: job.id, refNo: job.number, date, note },
    {
      direction: goesOut ? 'OUT' : 'IN',
      category: 'REPAIR',
      payments,
      partyName: job.customerName,
      customerId: job.customerId,
    },
  );
  const amount = goesOut ? -total : total;
  return repairJobs.update(shop, job.id, {
    payments: [...job.payments, { id: randomUUID(), kind, date, payments, amount, note, staffName: shop.staff.name }],
    advanceTotal: job.advanceTotal + (kind === 'BALANCE' ? 0 : amount),
  });
}
