import type { CreateCustomerRequest, Customer, CustomerView } from '@mirvo/domain/api/customers.ts';
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const searchCustomers = (q: string, limit: number) => apiGet<Customer[]>('/customers', { q, limit });

export const customerSearchQuery = (text: string) =>
  queryOptions({
    queryKey: ['customers', 'search', text],
    queryFn: () => searchCustomers(text, 15),
    staleTime: 10_000,
  });

export const createCustomer = (request: CreateCustomerRequest) => apiPost<Customer>('/customers', request);

export const familyQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['crm', 'family', customerId],
    queryFn: () => apiGet<FamilyMember[]>('/crm/family', { customerId }),
    staleTime: 60_000,
  });

export const customerQuery = (id: string | null | undefined) =>
  queryOptions({
    queryKey: ['customers', id],
    queryFn: id ? () => apiGet<CustomerView>(path`/customers/${id}`) : skipToken,
  });
