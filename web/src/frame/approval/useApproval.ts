import type { ApprovalRequest, CreateApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import { APPROVAL_SUMMARY_LENGTH, type ApprovalStatus } from '@mirvo/domain/approvals.ts';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { useOnSocketEvent } from '#platform/socket.ts';
import { approvalSummary } from '#topics/activity/approvalSummary.ts';
import { usePosting } from '#ui/usePosting.ts';
import { useWaitUnlocked } from '../autoLock.ts';

/** A refused request whose caller is waiting. Finishing it a second time does nothing. */
export interface ApprovalNeed {
  kind: string;
  details: Record<string, unknown>;
  finish: (approvalId: string | null) => void;
}

type PhoneState = { step: 'idle' | 'rejected' | 'expired' } | { step: 'waiting'; approvalId: string };

const POLL_MS = 5_000;

/** The two ways to an approval, which share one request on the server. */
export function useApproval({ kind, details, finish }: ApprovalNeed) {
  const createdId = useRef<string | null>(null);
  const [phone, setPhone] = useState<PhoneState>({ step: 'idle' });
  const awaitedId = phone.step === 'waiting' ? phone.approvalId : null;

  async function requestId(): Promise<string> {
    const summary = approvalSummary(kind, details).slice(0, APPROVAL_SUMMARY_LENGTH);
    const request: CreateApprovalRequest = { kind, summary, payload: details };
    createdId.current ??= (await apiPost<ApprovalRequest>('/approvals', request)).id;
    return createdId.current;
  }

  /** After a refusal nobody can approve that request any more, so whoever goes on makes another. */
  function settle(id: string, status: unknown): void {
    if (id !== createdId.current) return;
    if (status === 'APPROVED') finish(id);
    if (status !== 'REJECTED' && status !== 'EXPIRED') return;
    createdId.current = null;
    setPhone({ step: status === 'REJECTED' ? 'rejected' : 'expired' });
  }

  async function look(id: string): Promise<ApprovalStatus | undefined> {
    const request = await apiGet<ApprovalRequest>(path`/approvals/${id}`).catch(() => null);
    settle(id, request?.status);
    return request?.status;
  }

  const byPin = usePosting(
    async (entry: { approverId: string; pin: string }) => {
      const id = await requestId();
      await apiPost(path`/approvals/${id}/pin`, entry).catch(async (error: unknown) => {
        if (!isApiErrorCode(error, 'APPROVAL_EXPIRED', 'APPROVAL_NOT_PENDING')) throw error;
        // Decided from afar meanwhile. If that was a yes, it may even have been used by now.
        const status = await look(id);
        if (status !== 'APPROVED' && status !== 'USED') throw error;
      });
      return id;
    },
    { inline: true, onSuccess: finish },
  );
  const byPhone = usePosting(requestId, {
    inline: true,
    onSuccess: (approvalId) => setPhone({ step: 'waiting', approvalId }),
  });

  useWaitUnlocked(awaitedId !== null);

  useOnSocketEvent('approval.decided', ({ id, status }) => {
    if (typeof id === 'string') settle(id, status);
  });

  // Events sent while the socket is down are lost, so the decision is also asked for.
  const poll = useEffectEvent(look);
  useEffect(() => {
    if (!awaitedId) return;
    const timer = setInterval(() => void poll(awaitedId), POLL_MS);
    return () => clearInterval(timer);
  }, [awaitedId]);

  return { byPin, byPhone, phoneStep: phone.step, busy: byPin.busy || byPhone.busy };
}

export type Approval = ReturnType<typeof useApproval>;
