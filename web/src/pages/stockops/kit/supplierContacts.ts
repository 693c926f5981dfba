import type { SentSupplier, SupplierListEntry } from '@mirvo/domain/api/suppliers.ts';
import { useQuery } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

/** A server may list the suppliers bare, or each with its balances. */
const fetchSupplierContacts = async () =>
  (await apiGet<(SentSupplier | SupplierListEntry)[]>('/suppliers'))
    .map((entry) => ('supplier' in entry ? entry.supplier : entry))
    .flatMap(({ id, name, phone }) => (id ? [{ id, name, phone }] : []));

/** Empty without the right to see purchases, while loading and after a failure. */
export function useSupplierContacts() {
  const { data } = useQuery({
    queryKey: ['suppliers', 'stockops-names'],
    queryFn: fetchSupplierContacts,
    enabled: useCurrentStaffRights().can('purchases'),
    staleTime: 300_000,
    retry: false,
  });
  const list = data ?? [];
  const find = (id: string | null | undefined) => list.find((contact) => contact.id === id);
  return {
    list,
    hasNone: data?.length === 0,
    name: (id: string | null | undefined) => find(id)?.name ?? '',
    phone: (id: string | null | undefined) => find(id)?.phone ?? null,
  };
}
