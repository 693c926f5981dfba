import { useQueryClient } from '@tanstack/react-query';
import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { t } from '#platform/messages.ts';
import { sessionStore } from '#platform/session.ts';
import { showToast } from '#platform/toast.ts';

/**
 * Remembers an attempt that may have changed the books behind the page's figures. When its form is left they are loaded
 * again, and no sooner: new figures under an open form would change what a retry sends. `leaveSave` answers whether a
 * save is still under way then.
 */
export function useDoubt(leaveSave: () => boolean) {
  const queryClient = useQueryClient();
  const doubt = useRef<'unsaid' | 'told' | null>(null);
  const gone = useRef(false);

  function settle() {
    if (!doubt.current) return;
    void queryClient.invalidateQueries();
    if (doubt.current === 'unsaid') showToast(t('errors.MAYBE_SAVED'), 'warning');
    doubt.current = null;
  }

  const leave = useEffectEvent(() => {
    gone.current = true;
    if (!leaveSave()) settle();
  });
  useLayoutEffect(() => {
    gone.current = false;
    return () => {
      // The lock only hides the form: it comes back with its id and with whatever its save has come to.
      if (!sessionStore.getState().locked) leave();
    };
  }, []);

  return {
    isGone: () => gone.current,
    /** `told`: the person has read that the attempt was booked. */
    note: (known: 'unsaid' | 'told') => void (doubt.current = known),
    drop: () => void (doubt.current = null),
    settle,
  };
}
