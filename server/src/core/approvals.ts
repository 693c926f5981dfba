import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import type { ApprovalMeans } from '@mirvo/domain/approvals.ts';
import { collection } from './collection.ts';
import { refusal } from './refusal.ts';
import { fingerprint } from './secrets.ts';
import type { ApprovalNeed, ShopContext } from './shopContext.ts';

const APPROVAL_LIFE_MS = 15 * 60_000;

export interface StoredApproval extends ApprovalRequest {
  requestedById: string;
  decidedByName: string | null;
  via: ApprovalMeans | null;
  /** The business day on which the approval was spent. */
  usedOn: string | null;
}

export const approvals = collection<StoredApproval>('approvals', { what: 'approval', indexes: ['status', 'usedOn'] });

/** The request being answered: its method, path and body, and the approval that came with it. */
export interface ApprovalClaim {
  request: unknown;
  approvalId?: string;
}

/** More than these would not be read on the owner's phone. */
const NAMED_GOODS = 5;

/** Several goods in the `articleNo` of an approval. */
export const namedGoods = (names: readonly string[]): string =>
  names.slice(0, NAMED_GOODS).join(' · ') + (names.length > NAMED_GOODS ? ` … +${names.length - NAMED_GOODS}` : '');

export function expireApprovals(shop: ShopContext): void {
  const oldest = new Date(Date.parse(shop.now) - APPROVAL_LIFE_MS).toISOString();
  const stale = approvals.list(shop, {
    where: { status: { in: ['PENDING', 'APPROVED'] }, createdAt: { below: oldest } },
  });
  for (const approval of stale) approvals.update(shop, approval.id, { status: 'EXPIRED' });
}

/**
 * An approval is good once, for the person who asked, and for the very request that was refused: the refusal
 * carries that request's fingerprint, and the client files the refusal's details as the approval's payload. It
 * grants every need of the request, so the details name them all: the first by itself, the others under `also`.
 */
export function spendApproval(shop: ShopContext, needs: readonly ApprovalNeed[], claim: ApprovalClaim): void {
  const [first, ...also] = new Map(needs.map((need) => [fingerprint(need), need])).values();
  if (!first) return;
  const details = { ...first, also, request: fingerprint(claim.request) };

  expireApprovals(shop);
  const approval = approvals.find(shop, claim.approvalId);
  if (approval?.status === 'EXPIRED') throw refusal('APPROVAL_EXPIRED');
  const fits =
    approval?.status === 'APPROVED' &&
    approval.kind === first.kind &&
    approval.requestedById === shop.staff.id &&
    fingerprint(approval.payload) === fingerprint(details);
  if (!fits) throw refusal('APPROVAL_REQUIRED', details);
  approvals.update(shop, approval.id, { status: 'USED', usedOn: shop.today });
}
