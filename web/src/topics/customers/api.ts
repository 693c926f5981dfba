import type { AddCustomerRequest, Customer, CustomerBalances, CustomerView } from '@mirvo/domain/api/customers.ts';
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost, type RequestOptions } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

export const searchCustomers = (q: string, limit: number, options?: RequestOptions) =>
  apiGet<Customer[]>('/customers', { q, limit }, options);

export const customerSearchQuery = (text: string) =>
  queryOptions({
    queryKey: ['customers', 'search', text],
    queryFn: () => searchCustomers(text, 15),
    staleTime: 10_000,
  });

export const createCustomer = (request: AddCustomerRequest) => apiPost<Customer>('/customers', request, WITH_OWN_ID);

export const familyQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['crm', 'family', customerId],
    queryFn: () => apiGet<FamilyMember[]>('/crm/family', { customerId }),
    staleTime: 60_000,
  });

const NO_BALANCES: CustomerBalances = { UDHAAR: 0, ADVANCE: 0, CREDIT_NOTE: 0 };

async function fetchCustomer(id: string) {
  const { customer, balances } = await apiGet<CustomerView>(path`/customers/${id}`);
  const { kind, rateBasis, discountBp } = customer;
  const terms = { kind: kind ?? 'RETAIL', rateBasis: rateBasis ?? 'MRP', discountBp: discountBp ?? 0 };
  return { customer: { ...customer, ...terms }, balances: { ...NO_BALANCES, ...balances } };
}

/** A customer's record with their terms told in full. */
export type CustomerRecord = Awaited<ReturnType<typeof fetchCustomer>>['customer'];

export const customerQuery = (id: string | null | undefined) =>
  queryOptions({ queryKey: ['customers', id], queryFn: id ? () => fetchCustomer(id) : skipToken });
