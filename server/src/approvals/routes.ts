/*
 * Takes in requests for approval and the decisions on them. A decision comes either from the
 * approver's own session or by the approver's PIN on a session that may be someone else's. Both
 * ways pass through `openFor`, which checks the approver and the state of the request, and then
 * `decide`, which records the outcome. Listing and reading let overdue requests expire first, so
 * that the status they go by is current.
 */
import {
  approvalListQuery,
  approveByPinRequest,
  createApprovalRequest,
  decideApprovalRequest,
  type ApprovalRequest,
} from '@mirvo/domain/api/approvals.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import type { ApprovalMeans } from '@mirvo/domain/approvals.ts';
import { refusePin } from '#auth/logins.ts';
import { pick } from '#core/answers.ts';
import { approvals, expireApprovals, type StoredApproval } from '#core/approvals.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { holdsRight } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { checkPin, pinHolders } from '#staff/pins.ts';
import { askForApproval, grantedBy } from './askForApproval.ts';

const APPROVE = ['approvals', 'approve'] as const;

/** Nobody approves their own request, or a manager's limits would mean nothing. */
const mayApprove = (staff: Staff, askerId: string) =>
  staff.active && staff.id !== askerId && holdsRight(staff, APPROVE);

/**
 * Who decided, by what means and whether the approval was used are not sent along.
 */
const approvalView = (approval: StoredApproval): ApprovalRequest =>
  pick(approval, ['id', 'kind', 'status', 'summary', 'payload', 'requestedByName', 'createdAt']);

function readApproval(shop: ShopContext, id: string): StoredApproval {
  expireApprovals(shop);
  const approval = approvals.get(shop, id);
  // Askers may follow their own request without holding any right to approvals.
  if (approval.requestedById !== shop.staff.id && !shop.can('approvals')) throw refusal('FORBIDDEN');
  return approval;
}

function openFor(shop: ShopContext, id: string, approver: Staff): StoredApproval {
  const approval = readApproval(shop, id);
  // It is the approver who is judged here, not the session. With a PIN the two may differ, and the
  // approver must be active, hold the right and not be the asker.
  if (!mayApprove(approver, approval.requestedById)) throw refusal('FORBIDDEN');
  // Has to come before the next check, which would report an expired request merely as not
  // pending.
  if (approval.status === 'EXPIRED') throw refusal('APPROVAL_EXPIRED');
  if (approval.status !== 'PENDING') throw refusal('APPROVAL_NOT_PENDING');
  return approval;
}

function decide(
  shop: ShopContext,
  approval: StoredApproval,
  approver: Staff,
  approve: boolean,
  via: ApprovalMeans,
): void {
  const { id, kind, payload } = approval;
  const status = approve ? 'APPROVED' : 'REJECTED';
  const summary = grantedBy(approval);
  // The shop's context with the approver as its staff, so that a decision by PIN is audited under
  // the approver and not under whoever is signed in.
  const actor = { db: shop.db, id: shop.id, now: shop.now, device: shop.device, staff: approver };
  audit(actor, approve ? 'APPROVAL_GRANT' : 'APPROVAL_REJECT', { kind, summary }, { entityId: id, after: payload });
  shop.emit('approval.decided', { id, status });
  approvals.update(shop, id, { status, via, decidedByName: approver.name });
}

// The present user is taken as the asker, and so is never among those offered.
get('/approvals/meta/approvers', { right: 'anyStaff' }, ({ shop }) =>
  pinHolders(shop, (staff) => mayApprove(staff, shop.staff.id)),
);

get('/approvals', { right: { any: [['approvals', 'view'], APPROVE] }, query: approvalListQuery }, ({ shop, query }) => {
  expireApprovals(shop);
  // A request that comes in must not push those that wait from under the owner's finger.
  const newestFirst = query.status !== 'PENDING';
  return approvals.list(shop, { where: { status: query.status }, newestFirst, limit: 200 }).map(approvalView);
});

get('/approvals/:id', { right: 'anyStaff' }, ({ shop, params }) => approvalView(readApproval(shop, params.id)));

post('/approvals', { right: 'anyStaff', body: createApprovalRequest }, ({ shop, body }) =>
  approvalView(askForApproval(shop, body)),
);

post('/approvals/:id/pin', { right: 'anyStaff', body: approveByPinRequest }, ({ shop, params, body }) => {
  const approver = staffMembers.get(shop, body.approverId);
  // Approver and request are checked before the PIN, so no PIN is tried on a request that could
  // not be approved anyway.
  const approval = openFor(shop, params.id, approver);
  const pin = checkPin(shop, approver.id, body.pin, shop.server.now());
  // A PIN can only approve; a rejection has to come through the route below.
  return pin === 'RIGHT' ? decide(shop, approval, approver, true, 'PIN') : refusePin(shop, approver, pin);
});

// The right alone is not enough: `openFor` still refuses those who would decide on their own
// request.
post('/approvals/:id/decide', { right: APPROVE, body: decideApprovalRequest }, ({ shop, params, body }) =>
  decide(shop, openFor(shop, params.id, shop.staff), shop.staff, body.approve, 'PHONE'),
);
