/*
 * Holds the server calls for family members and for the list of children due a size check.
 */
import type { FamilyMemberRequest, KidsDueList } from '@mirvo/domain/api/family.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/**
 * An existing member is addressed by its own id; only a new one needs the customer's.
 */
export const saveFamilyMember = (customerId: string, memberId: string | undefined, request: FamilyMemberRequest) =>
  memberId ? apiPut(path`/crm/family/${memberId}`, request) : apiPost('/crm/family', { customerId, ...request });

export const deleteFamilyMember = (id: string) => apiDelete(path`/crm/family/${id}`);

/**
 * Prefix of both kids-due query keys, so invalidating it refreshes the list with and without
 * reminded children.
 */
export const KIDS_DUE = ['crm', 'kids-due'];

export const kidsDueQuery = (withReminded: boolean) =>
  queryOptions({
    queryKey: [...KIDS_DUE, withReminded],
    queryFn: () => apiGet<KidsDueList>('/crm/kids-due', { all: withReminded ? 1 : undefined }),
  });

export const markKidReminded = (memberId: string) => apiPost(path`/crm/kids-due/${memberId}/reminded`);
