/*
 * Wraps the customer and family endpoints, and gives both lookups query options so that callers
 * with the same key share one cached answer.
 */
import type { CreateCustomerRequest, Customer } from '@mirvo/domain/api/customers.ts';
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';

export const searchCustomers = (q: string, limit: number) => apiGet<Customer[]>('/customers', { q, limit });

/**
 * The key holds the text but not the limit of 15, so asking for another limit under it would mix
 * two different lists.
 */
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
