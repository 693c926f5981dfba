import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import type { DeviceList, PairingCode, PairingCodeRequest, ShopDevice } from '@mirvo/domain/api/auth.ts';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import type { AuditList, LoginRecord, SaveStaffRequest, SetPinRequest, Staff } from '@mirvo/domain/api/staff.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { mastersQuery } from '#platform/masters.ts';
import { pageParams } from '#platform/paging.ts';
import { path } from '#platform/path.ts';
import { queryClient } from '#platform/queryClient.ts';

export const staffListQuery = queryOptions({ queryKey: ['staff', 'list'], queryFn: () => apiGet<Staff[]>('/staff') });

export const addStaff = (request: SaveStaffRequest) => apiPost<Staff>('/staff', request);

export const editStaff = (id: string, request: SaveStaffRequest) => apiPut<Staff>(path`/staff/${id}`, request);

export const changeMyPin = (request: SetPinRequest) => apiPost<Staff>('/staff/me/pin', request);

export const loginsQuery = queryOptions({
  queryKey: ['audit', 'logins'],
  queryFn: () => apiGet<LoginRecord[]>('/audit/logins'),
});

export const devicesQuery = queryOptions({ queryKey: ['devices'], queryFn: () => apiGet<DeviceList>('/devices') });

export const getPairingCode = (request: PairingCodeRequest) => apiPost<PairingCode>('/devices/pairing', request);

export const removeDevice = (id: string) => apiPut<ShopDevice>(path`/devices/${id}`, { active: false });

/** Waiting requests are also polled for, in case the socket is down. */
export const approvalsQuery = (filter: 'PENDING' | 'ALL') =>
  queryOptions({
    queryKey: ['approvals', filter],
    queryFn: () => apiGet<ApprovalRequest[]>('/approvals', filter === 'ALL' ? {} : { status: filter }),
    refetchInterval: filter === 'PENDING' && 15_000,
  });

export const decideApproval = (id: string, approve: boolean) => apiPost(path`/approvals/${id}/decide`, { approve });

/** Set by the server. */
export const AUDIT_PAGE_SIZE = 100;

export const auditQuery = (filter: { from: string; to: string; staffId: string; page: number }) =>
  queryOptions({
    queryKey: ['audit', filter],
    queryFn: () => apiGet<AuditList>('/audit', { ...pageParams(filter), pageSize: undefined }),
    placeholderData: keepPreviousData,
  });

const MASTER_PATHS = {
  brands: '/catalog/brands',
  categories: '/catalog/categories',
  scales: '/catalog/size-scales',
  ratios: '/catalog/set-ratios',
  colours: '/catalog/colours',
  locations: '/catalog/locations',
};
export type MasterKind = keyof typeof MASTER_PATHS;
export type MasterEntry<Kind extends MasterKind> = CatalogMasters[Kind][number];

/** Changes the entry with that `id`, or adds one. Ends when the lists have come back with it. */
export async function createMasterEntry<Kind extends MasterKind>(kind: Kind, entry: Partial<MasterEntry<Kind>>) {
  await apiPost(MASTER_PATHS[kind], entry);
  await queryClient.invalidateQueries({ queryKey: mastersQuery.queryKey });
}
