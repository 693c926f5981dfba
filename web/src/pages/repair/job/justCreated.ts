import { useState } from 'react';
import { useLocation } from 'react-router';
import { isRecord } from '#platform/record.ts';

/** What the intake tells the job's screen, as the state of their history entry. */
export interface JustCreated {
  jobId: string;
  /** Why the job's claim could not be settled with it. */
  claimFailure?: string;
}

export function useJustCreated(jobId: string) {
  const state: unknown = useLocation().state;
  const [dismissed, setDismissed] = useState(false);
  const told = isRecord(state) && state.jobId === jobId ? state : null;
  return {
    isNew: told !== null && !dismissed,
    claimFailure: typeof told?.claimFailure === 'string' ? told.claimFailure : null,
    dismiss: () => setDismissed(true),
  };
}
