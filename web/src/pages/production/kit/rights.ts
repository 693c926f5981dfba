import { useCurrentStaffRights } from '#platform/rights.ts';

export function useProductionRights() {
  const { can, special, isOwner } = useCurrentStaffRights();
  return {
    canCreate: can('production', 'create'),
    canEdit: can('production', 'edit'),
    canDelete: can('production', 'delete'),
    /** Without it no cost, rate, wage, value or margin shows. */
    canSeeProductionCost: isOwner || special('seeCost'),
  };
}
