/*
 * The calls to the repair endpoints, plus one that reads the customer for a new job. The repair
 * reads have keys that begin with "repair", so one invalidation reaches them together; the
 * customer read has a key of its own outside that group and does not run without an id. The writes
 * touch no cache themselves, so their callers have to refresh what a change affects.
 */
import type { Customer, CustomerView } from '@mirvo/domain/api/customers.ts';
import type {
  AssignRepairRequest,
  CancelRepairRequest,
  DeliverRepairRequest,
  FoundRepairJob,
  NewRepairRequest,
  RepairAdvanceRequest,
  RepairJobList,
  RepairJobView,
  RepairListFilter,
  RepairServicesPayload,
} from '@mirvo/domain/api/repair.ts';
import type { RepairTicket } from '@mirvo/domain/api/repairTicket.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { PAIR_IN_HAND } from '#platform/transport.ts';

/**
 * TanStack Query matches keys by their beginning, so ['repair'] covers the list under each filter
 * as well as each single job.
 */
export const CHANGED_BY_REPAIRS = [['repair'], ['daybook']];

/**
 * A socket event refreshes the repair reads but not the daybook.
 */
export const useFollowRepairChanges = () => useInvalidateOnSocketEvents({ 'repair.changed': [['repair']] });

/**
 * The whole filter is part of the key, so each tab and each search text has its own cached list.
 */
export const repairListQuery = (filter: RepairListFilter) =>
  queryOptions({ queryKey: ['repair', 'list', filter], queryFn: () => apiGet<RepairJobList>('/repair', filter) });

export const repairJobQuery = (id: string) =>
  queryOptions({ queryKey: ['repair', 'one', id], queryFn: () => apiGet<RepairJobView>(path`/repair/${id}`) });

/** Null when the customer cannot be read: they can still be picked by hand. */
export const intakeCustomerQuery = (id: string | null | undefined) =>
  queryOptions<Customer | null>({
    queryKey: ['customers', 'for-repair', id],
    queryFn: id
      ? () =>
          apiGet<CustomerView>(path`/customers/${id}`).then(
            ({ customer }) => customer,
            () => null,
          )
      : skipToken,
  });

/**
 * Gives a list because a text may fit several jobs. TicketSearch opens a job only when exactly one
 * comes back.
 */
export const findRepairJobs = (q: string) => apiGet<FoundRepairJob[]>('/repair/find', { q }, PAIR_IN_HAND);
/**
 * A plain call without a query key, so each use asks the server again.
 */
export const fetchRepairTicket = (id: string) => apiGet<RepairTicket>(path`/repair/${id}/ticket`);

/**
 * The new job comes wrapped in an object, while most calls below answer with the job view itself.
 */
export const createRepairJob = (request: NewRepairRequest) => apiPost<{ job: FoundRepairJob }>('/repair', request);
export const saveRepairWork = (id: string, services: RepairServicesPayload) =>
  apiPut<RepairJobView>(path`/repair/${id}`, { services });
export const startRepair = (id: string) => apiPost<RepairJobView>(path`/repair/${id}/start`, {});
export const markRepairReady = (id: string) => apiPost<RepairJobView>(path`/repair/${id}/ready`, {});
/**
 * Answers with the message parameters alone, so the result cannot stand in for a full job view.
 */
export const notifyRepairReady = (id: string) =>
  apiPost<Pick<RepairJobView, 'messageParams'>>(path`/repair/${id}/notify`);
export const assignRepair = (id: string, request: AssignRepairRequest) =>
  apiPost<RepairJobView>(path`/repair/${id}/assign`, request);
export const takeRepairAdvance = (id: string, request: RepairAdvanceRequest) =>
  apiPost<RepairJobView>(path`/repair/${id}/advances`, request);
export const deliverRepair = (id: string, request: DeliverRepairRequest) =>
  apiPost<RepairJobView>(path`/repair/${id}/deliver`, request);
export const cancelRepair = (id: string, request: CancelRepairRequest) =>
  apiPost<RepairJobView>(path`/repair/${id}/cancel`, request);
