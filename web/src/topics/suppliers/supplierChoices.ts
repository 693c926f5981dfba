import type { SupplierKind } from '@mirvo/domain/suppliers.ts';
import { useQuery } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

interface SupplierChoice {
  id: string;
  name: string;
  gstin?: string | null;
}

const NO_SUPPLIERS: SupplierChoice[] = [];

/** The suppliers for a picker. Empty without the right to see purchases, while loading and on any failure. */
export function useSupplierChoices(kind?: SupplierKind): SupplierChoice[] {
  return useSupplierList(kind).data ?? NO_SUPPLIERS;
}

export function useSupplierList(kind?: SupplierKind) {
  const allowed = useCurrentStaffRights().can('purchases');
  return useQuery({
    queryKey: ['suppliers', 'lite', kind ?? 'ALL'],
    queryFn: () => apiGet<{ supplier: SupplierChoice }[]>('/suppliers', { kind }),
    select: (entries) => entries.map((entry) => entry.supplier),
    enabled: allowed,
    staleTime: 60_000,
  });
}
