import type { Staff } from '@mirvo/domain/api/staff.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiGet } from '#platform/http.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { sessionStore } from '#platform/session.ts';

/** An owner without a PIN could not unlock this device again. When the server cannot say, nobody is asked. */
export function useOwnerPinNeed() {
  const { staff, isOwner } = useCurrentStaffRights();
  const [justSet, setJustSet] = useState(false);
  const list = useQuery({
    queryKey: ['staff', 'list', 'me-pin'],
    queryFn: () => apiGet<Staff[]>('/staff').catch((): Staff[] => []),
    staleTime: Infinity,
    enabled: isOwner,
  });

  function markSet() {
    const session = sessionStore.getState();
    if (session.staff && session.tokens && !session.locked) {
      session.setSession({ ...session.staff, hasPin: true }, session.tokens);
    }
    setJustSet(true);
    void list.refetch();
  }

  const needed = isOwner && !justSet && list.data?.find((row) => row.id === staff?.id)?.hasPin === false;
  return {
    isSet: !needed && (!isOwner || justSet || staff?.hasPin !== false),
    /** Holds the pages back only from an owner who had no PIN at sign-in, so that nobody else waits for the list. */
    checking: list.isLoading && staff?.hasPin === false,
    needed,
    markSet,
  };
}
