import { useCurrentStaffRights } from '#platform/rights.ts';

export function useWholesaleRights() {
  const { can, special } = useCurrentStaffRights();
  return {
    create: can('wholesale', 'create'),
    edit: can('wholesale', 'edit'),
    seeCost: special('seeCost'),
    changePrice: special('changePrice'),
    /** To leave money of a bill on credit. */
    credit: can('udhaar', 'create'),
  };
}
