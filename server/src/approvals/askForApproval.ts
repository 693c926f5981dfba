import { randomUUID } from 'node:crypto';
import type { CreateApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import { needsOf } from '@mirvo/domain/approvals.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { approvals, type StoredApproval } from '#core/approvals.ts';
import { audit } from '#core/audit.ts';
import { fingerprint } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { notifyOwner } from '#push/notify.ts';

/** From the payload, which is what an approval grants; the summary is only the asker's word for it. */
export const grantedBy = ({ kind, payload }: Pick<CreateApprovalRequest, 'kind' | 'payload'>): string =>
  needsOf(kind, payload)
    .map(({ amount, names }) => [...(amount === null ? [] : [formatRupees(amount)]), ...names].join(' · '))
    .filter(Boolean)
    .join(' + ');

/** Asked again, as after a lost answer, the owner still has one thing to decide: an approval is for one request. */
function findWaiting(shop: ShopContext, { kind, payload }: CreateApprovalRequest): StoredApproval | undefined {
  return approvals
    .list(shop, { where: { status: 'PENDING', requestedById: shop.staff.id, kind } })
    .find((approval) => fingerprint(approval.payload) === fingerprint(payload));
}

export function askForApproval(shop: ShopContext, request: CreateApprovalRequest): StoredApproval {
  const { kind, summary, payload } = request;
  const approval = approvals.put(shop, {
    id: findWaiting(shop, request)?.id ?? randomUUID(),
    ...request,
    requestedById: shop.staff.id,
    requestedByName: shop.staff.name,
    status: 'PENDING',
    createdAt: shop.now,
    decidedByName: null,
    via: null,
    usedOn: null,
  });
  audit(shop, 'APPROVAL_REQUEST', { kind, summary }, { entityId: approval.id, after: payload });
  notifyOwner(shop, 'APPROVAL', { title: shop.staff.name, body: grantedBy(request) });
  shop.emit('approval.requested', { id: approval.id });
  return approval;
}
