/*
 * Takes a pair in for repair, and holds the checks of work and assignee that later changes to a
 * job use as well. takeRepairJob settles warranty and tax first, then stores the job and books the
 * advance. The job must be stored before the advance, because bookJobMoney books under its id and
 * number and then updates the stored record.
 */
import type { NewRepair, RepairAssignee, RepairServiceRow } from '@mirvo/domain/api/repair.ts';
import { sumServiceCharges } from '@mirvo/domain/repair.ts';
import { claims } from '#claims/records.ts';
import { audit } from '#core/audit.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { customers } from '#customers/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { requireUploads } from '#uploads/uploads.ts';
import { bookJobMoney } from './jobMoney.ts';
import { REPAIR_GST_BP, repairJobs, type StoredRepairJob } from './records.ts';

/** Work that is on the job already may stay after the shop has dropped it from its list. */
export function checkedWork(
  shop: ShopContext,
  services: RepairServiceRow[],
  job: Pick<StoredRepairJob, 'underWarranty' | 'services'>,
): Pick<StoredRepairJob, 'services' | 'total'> {
  const known = new Set([...shop.settings.repairServices, ...job.services].map((service) => service.code));
  for (const { code, name } of services) {
    // A row without a code skips this check and needs only a name.
    if (code && !known.has(code)) throw refusal('REPAIR_SERVICE_UNKNOWN');
    if (!name) throw refusal('REPAIR_SERVICE_NAME_REQUIRED');
  }
  const total = sumServiceCharges(services);
  // Rows that cost nothing may stay on a warranty job; only a total above zero is refused.
  if (job.underWarranty && total > 0) throw refusal('REPAIR_WARRANTY_NO_CHARGE');
  return { services, total };
}

/**
 * Gives null when neither id is set, which clears the stored name when a job is unassigned.
 */
export function assigneeName(shop: ShopContext, { assignedStaffId, karigarId }: RepairAssignee): string | null {
  if (assignedStaffId && karigarId) throw refusal('REPAIR_ASSIGN_ONE');
  if (assignedStaffId) return staffMembers.get(shop, assignedStaffId).name;
  const karigar = karigarId ? suppliers.get(shop, karigarId) : null;
  if (karigar && karigar.kind !== 'KARIGAR') throw refusal('NOT_A_KARIGAR');
  return karigar?.name ?? null;
}

/** Takes a pair in. A job for a claim is always free. */
export function takeRepairJob(shop: ShopContext, { advance, chargeGst, ...request }: NewRepair): StoredRepairJob {
  const customer = customers.get(shop, request.customerId);
  const claim = request.claimId ? claims.get(shop, request.claimId) : null;
  // A claim counts as warranty even if the request does not say so. Charges are then refused by
  // checkedWork and an advance by bookJobMoney.
  const underWarranty = request.underWarranty || claim !== null;
  const { gstMode } = shop.settings;
  // All three must hold, or the job is stored with tax mode NONE and a rate of 0.
  const taxed = chargeGst && !underWarranty && gstMode === 'REGULAR';
  const photos = request.photos ?? [];
  requireUploads(shop, photos);

  // Fields written after `...request` win over what was sent, which matters for `underWarranty`
  // and `photos`. checkedWork gets an empty list as the earlier work, so a new job may use only
  // codes from the shop's present list.
  const job = repairJobs.insert(shop, {
    ...request,
    ...checkedWork(shop, request.services, { underWarranty, services: [] }),
    number: takeNumber(shop, 'RP').number,
    date: shop.today,
    status: 'RECEIVED',
    customerName: customer.name,
    customerPhone: customer.mobile,
    photos,
    underWarranty,
    claimNo: claim?.number ?? null,
    assignedName: assigneeName(shop, request),
    advanceTotal: 0,
    gstMode,
    taxMode: taxed ? 'INCLUSIVE' : 'NONE',
    gstRateBp: taxed ? REPAIR_GST_BP : 0,
    readyDate: null,
    notifiedOn: null,
    deliveredDate: null,
    cancelledDate: null,
    cancelReason: null,
    payments: [],
    events: [{ toStatus: 'RECEIVED', note: null, staffName: shop.staff.name, createdAt: shop.now }],
  });
  const { id, number, brand, pairType, colour, size } = job;
  audit(shop, 'REPAIR_CREATE', { number, customer: customer.name, brand, pairType, colour, size }, { entityId: id });
  shop.emit('repair.changed', { id });
  // `advanceTotal` was stored as 0 and is raised here. Without an advance the job comes back
  // unchanged.
  return bookJobMoney(shop, job, 'ADVANCE', advance);
}
