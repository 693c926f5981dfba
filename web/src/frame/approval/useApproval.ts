import type { ApprovalRequest, CreateApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import { APPROVAL_SUMMARY_LENGTH } from '@mirvo/domain/approvals.ts';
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

  /** Nobody can approve that request any more, so whoever goes on makes another. */
  function closeRequest(step: 'rejected' | 'expired'): void {
    createdId.current = null;
    setPhone({ step });
  }

  const byPin = usePosting(
    async (entry: { approverId: string; pin: string }) => {
      const id = await requestId();
      await apiPost(path`/approvals/${id}/pin`, entry).catch((error: unknown) => {
        if (isApiErrorCode(error, 'APPROVAL_EXPIRED')) closeRequest('expired');
        throw error;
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
    if (!awaitedId || id !== awaitedId) return;
    if (status === 'APPROVED') finish(awaitedId);
    else closeRequest('rejected');
  });

  // Events sent while the socket is down are lost, so the decision is also asked for.
  const poll = useEffectEvent(async (id: string) => {
    const request = await apiGet<ApprovalRequest>(path`/approvals/${id}`).catch(() => null);
    if (request?.status === 'APPROVED') finish(id);
    else if (request?.status === 'REJECTED') closeRequest('rejected');
    else if (request?.status === 'EXPIRED') closeRequest('expired');
  });
  useEffect(() => {
    if (!awaitedId) return;
    const timer = setInterval(() => void poll(awaitedId), POLL_MS);
    return () => clearInterval(timer);
  }, [awaitedId]);

  return { byPin, byPhone, phoneStep: phone.step, busy: byPin.busy || byPhone.busy };
}

export type Approval = ReturnType<typeof useApproval>;
