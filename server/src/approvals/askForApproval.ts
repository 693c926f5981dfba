import type { ApprovalRequest, createApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import type { z } from 'zod';
import { approvals } from '#core/approvals.ts';
import { audit } from '#core/audit.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { notifyOwner } from '#push/notify.ts';

export function askForApproval(shop: ShopContext, request: z.output<typeof createApprovalRequest>): ApprovalRequest {
  const { kind, summary } = request;
  const approval = approvals.add(shop, {
    ...request,
    requestedById: shop.staff.id,
    requestedByName: shop.staff.name,
    status: 'PENDING',
    createdAt: shop.now,
    decidedByName: null,
    via: null,
    usedOn: null,
  });
  audit(shop, 'APPROVAL_REQUEST', { kind, summary }, { entityId: approval.id });
  notifyOwner(shop, 'APPROVAL', { title: shop.staff.name, body: summary });
  shop.emit('approval.requested', { id: approval.id });
  return approval;
}
