import { useCurrentStaffRights } from '#platform/rights.ts';

export const useSeesCost = () => useCurrentStaffRights().special('seeCost');

/** Whether the person may enter opening stock and correct counts. */
export function useMaySetStock(): boolean {
  const { can, special } = useCurrentStaffRights();
  return can('stock', 'create') && special('adjustStock');
}
