/*
 * Defines how a refused action is put up for approval, listed by status, and then decided, either
 * with an approver's PIN or by a plain yes or no.
 */
import { z } from 'zod';
import { APPROVAL_STATUSES, APPROVAL_SUMMARY_LENGTH, type ApprovalStatus } from '../approvals.ts';
import type { PinHolder } from './auth.ts';
import { id, requiredText, unreadRecord } from './fields.ts';

export type Approver = PinHolder;

export const createApprovalRequest = z.object({
  kind: requiredText(40),
  summary: z.string().max(APPROVAL_SUMMARY_LENGTH),
  /** The details of the refusal, unchanged. */
  payload: unreadRecord(20_000),
});
export type CreateApprovalRequest = z.infer<typeof createApprovalRequest>;

/**
 * Repeats what was asked and adds the members that track the request.
 */
export interface ApprovalRequest extends CreateApprovalRequest {
  id: string;
  status: ApprovalStatus;
  createdAt: string;
  requestedByName: string;
}

export const approvalListQuery = z.object({ status: z.enum(APPROVAL_STATUSES).optional() });
export const approveByPinRequest = z.object({ approverId: id, pin: z.string().max(64) });
export const decideApprovalRequest = z.object({ approve: z.boolean() });
