import { queryOptions, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiGet } from '#platform/http.ts';
import { useSession } from '#platform/session.ts';

export type Salesman = { id: string; name: string };

export const staffNamesQuery = queryOptions({
  queryKey: ['staff', 'names'],
  queryFn: () => apiGet<Salesman[]>('/staff/names').catch((): Salesman[] => []),
  staleTime: 300_000,
});

/** Who can be credited with a sale. The signed-in staff member always can, even without the server. */
export function useSalesmen(): Salesman[] {
  const names = useQuery(staffNamesQuery).data;
  const me = useSession((session) => session.staff);
  return useMemo(() => {
    const listed = names ?? [];
    const all = me && !listed.some(({ id }) => id === me.id) ? [me, ...listed] : listed;
    return all.map(({ id, name }) => ({ id, name }));
  }, [names, me]);
}
