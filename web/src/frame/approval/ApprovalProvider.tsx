import { Suspense, useEffect, useState, type ReactNode } from 'react';
import { setApprovalHandler } from '#platform/http.ts';
import { onVisitEnd } from '#platform/pageVisit.ts';
import { sessionStore } from '#platform/session.ts';
import { showErrorToast } from '#platform/toast.ts';
import { ErrorBoundary } from '../ErrorBoundary.tsx';
import { ApprovalDialog, loadApproval } from './lazyDialog.ts';
import type { ApprovalNeed } from './useApproval.ts';

/** Answers the HTTP client's call for an approval with the dialog, one request at a time. */
export function ApprovalProvider({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState<{ serial: number; need: ApprovalNeed } | null>(null);

  useEffect(() => {
    let open: ApprovalNeed | null = null;
    let serial = 0;

    setApprovalHandler(
      (kind, details) =>
        new Promise((resolve) => {
          open?.finish(null);
          const need: ApprovalNeed = {
            kind,
            details,
            finish(approvalId) {
              resolve(approvalId);
              if (open !== need) return;
              open = null;
              setShown(null);
            },
          };
          open = need;
          const show = () => open === need && setShown({ serial: ++serial, need });
          loadApproval().then(show, (error) => {
            showErrorToast(error);
            need.finish(null);
          });
        }),
    );
    // The refused request would otherwise be repeated under the next person's name, or with nobody there to see that
    // it was booked: the same bill would then be rung up again.
    const stopWatching = [
      sessionStore.subscribe((now, before) => {
        if (now.locked || now.staff?.id !== before.staff?.id) open?.finish(null);
      }),
      onVisitEnd(() => open?.finish(null)),
    ];

    return () => {
      setApprovalHandler(null);
      for (const stop of stopWatching) stop();
      open?.finish(null);
    };
  }, []);

  return (
    <>
      {children}
      {shown && (
        <ErrorBoundary key={shown.serial}>
          <Suspense>
            <ApprovalDialog need={shown.need} />
          </Suspense>
        </ErrorBoundary>
      )}
    </>
  );
}
