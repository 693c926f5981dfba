/*
 * Changes a repair job after it has been taken in. Each step loads the job through openJob, makes
 * its own checks, and then writes the audit entry and the change. Status changes go through
 * moveTo, which extends the job's history, and money goes through bookJobMoney. A step that
 * settles money and then closes the job goes on from the copy that bookJobMoney returns, because
 * that one has the new advance total.
 */
import type {
  cancelRepairRequest,
  deliverRepairRequest,
  repairAdvanceRequest,
  RepairAssignee,
  RepairServiceRow,
} from '@mirvo/domain/api/repair.ts';
import { isRepairOpen, REPAIR_STATUSES, type RepairStatus } from '@mirvo/domain/repair.ts';
import type { z } from 'zod';
import { audit } from '#core/audit.ts';
import { totalOf } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { canBeTold } from '#messaging/sendMessage.ts';
import { bookJobMoney } from './jobMoney.ts';
import { balanceOf } from './jobViews.ts';
import { repairJobs, type StoredRepairJob } from './records.ts';
import { assigneeName, checkedWork } from './takeJob.ts';

/** A job that is about to be changed. */
function openJob(shop: ShopContext, id: string): StoredRepairJob {
  const job = repairJobs.get(shop, id);
  if (!isRepairOpen(job.status)) throw refusal('REPAIR_CLOSED');
  // Emitted here so that no step has to do it. Code that only reads a job should use
  // `repairJobs.get`, or it would announce a change.
  shop.emit('repair.changed', { id });
  return job;
}

/**
 * Writes the status and its event in one update, so the history cannot miss a move. The event's
 * note is the cancel reason, and null for other moves.
 */
function moveTo(shop: ShopContext, job: StoredRepairJob, status: RepairStatus, changes: Partial<StoredRepairJob>) {
  const event = {
    toStatus: status,
    note: changes.cancelReason ?? null,
    staffName: shop.staff.name,
    createdAt: shop.now,
  };
  return repairJobs.update(shop, job.id, { ...changes, status, events: [...job.events, event] });
}

/** A job only moves forward, but may be ready without ever having been started. */
export function advanceJob(shop: ShopContext, id: string, to: 'IN_WORK' | 'READY'): StoredRepairJob {
  const job = openJob(shop, id);
  // Compares places in the list of statuses: RECEIVED may go to IN_WORK or READY, while READY to
  // IN_WORK, or IN_WORK a second time, is refused.
  if (REPAIR_STATUSES.findIndex((status) => status === job.status) >= REPAIR_STATUSES.indexOf(to))
    throw refusal('REPAIR_STATUS_INVALID');
  audit(shop, 'REPAIR_STATUS', { number: job.number, from: job.status, to }, { entityId: id });
  // `readyDate` starts the count of days after which a pair is unclaimed.
  return moveTo(shop, job, to, { readyDate: to === 'READY' ? shop.today : null });
}

export function noteCustomerTold(shop: ShopContext, id: string): StoredRepairJob {
  const job = openJob(shop, id);
  const { number, status, customerId } = job;
  if (status !== 'READY') throw refusal('REPAIR_STATUS_INVALID');
  // `notifiedOn` stays as it was when the customer cannot be reached.
  if (!canBeTold(shop, customerId)) return job;
  audit(shop, 'REPAIR_NOTIFY', { number }, { entityId: id });
  return repairJobs.update(shop, id, { notifiedOn: shop.today });
}

export function assignJob(shop: ShopContext, id: string, assignee: RepairAssignee): StoredRepairJob {
  const { number } = openJob(shop, id);
  const assignedName = assigneeName(shop, assignee);
  audit(shop, 'REPAIR_ASSIGN', { number, name: assignedName ?? '—' }, { entityId: id });
  // The name is stored beside the ids, and the views show it without looking it up again.
  return repairJobs.update(shop, id, { ...assignee, assignedName });
}

export function editJobWork(shop: ShopContext, id: string, services: RepairServiceRow[]): StoredRepairJob {
  const job = openJob(shop, id);
  audit(shop, 'REPAIR_EDIT', { number: job.number }, { entityId: id });
  // The advance is left alone, so cutting the work can turn the balance negative: ₹80 of work
  // against ₹100 paid leaves ₹20 to give back at delivery.
  return repairJobs.update(shop, id, checkedWork(shop, services, job));
}

export function takeJobAdvance(
  shop: ShopContext,
  id: string,
  request: z.output<typeof repairAdvanceRequest>,
): StoredRepairJob {
  const job = openJob(shop, id);
  audit(shop, 'REPAIR_ADVANCE', { number: job.number, amount: totalOf(request.payments) }, { entityId: id });
  // The request also serves as the options, from which `date` and `note` are read.
  return bookJobMoney(shop, job, 'ADVANCE', request.payments, request);
}

export function deliverJob(
  shop: ShopContext,
  id: string,
  { payments, refund }: z.output<typeof deliverRepairRequest>,
): StoredRepairJob {
  const job = openJob(shop, id);
  const balance = balanceOf(job);
  if (job.status !== 'READY') throw refusal('REPAIR_NOT_READY');
  // Only one side can be due. ₹300 with ₹100 advanced needs payments of exactly ₹200 and no
  // refund; with ₹500 advanced it needs no payment and a refund of exactly ₹200.
  if (totalOf(payments) !== Math.max(0, balance)) throw refusal('PAYMENT_MISMATCH');
  if (totalOf(refund) !== Math.max(0, -balance)) throw refusal('REFUND_MISMATCH');
  // A balance of zero takes the second branch, where bookJobMoney returns the job unchanged.
  const settled =
    balance < 0 ? bookJobMoney(shop, job, 'REFUND', refund) : bookJobMoney(shop, job, 'BALANCE', payments);
  audit(
    shop,
    'REPAIR_DELIVER',
    { number: job.number, total: job.total, warranty: job.underWarranty },
    { entityId: id },
  );
  return moveTo(shop, settled, 'DELIVERED', { deliveredDate: shop.today });
}

/** Whatever part of the advance is not given back becomes the job's charge. */
export function cancelJob(
  shop: ShopContext,
  id: string,
  { reason, refund }: z.output<typeof cancelRepairRequest>,
): StoredRepairJob {
  const job = openJob(shop, id);
  if (totalOf(refund) > job.advanceTotal) throw refusal('REFUND_EXCEEDS_ADVANCE');
  const settled = bookJobMoney(shop, job, 'REFUND', refund);
  audit(shop, 'REPAIR_CANCEL', { number: job.number, reason, refund: totalOf(refund) || null }, { entityId: id });
  // With ₹100 advanced and ₹60 given back, `settled.advanceTotal` is ₹40 and becomes the total.
  // `job` would still say ₹100.
  return moveTo(shop, settled, 'CANCELLED', {
    total: settled.advanceTotal,
    cancelledDate: shop.today,
    cancelReason: reason,
  });
}
