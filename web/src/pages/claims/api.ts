import type {
  AcceptClaimRequest,
  ClaimBatch,
  ClaimBatchView,
  ClaimInvoice,
  ClaimList,
  ClaimListFilter,
  ClaimView,
  NewClaimRequest,
  RejectClaimRequest,
  SavedClaim,
  SendClaimRequest,
  SupplierClaimsPending,
} from '@mirvo/domain/api/claims.ts';
import type { BillsByPair, InvoiceList } from '@mirvo/domain/api/invoices.ts';
import type { ClaimWarranty } from '@mirvo/domain/claims.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { PAIR_IN_HAND } from '#platform/transport.ts';

export const useFollowClaimChanges = () => useInvalidateOnSocketEvents({ 'claim.changed': [['claims']] });

export const claimListQuery = (filter: ClaimListFilter) =>
  queryOptions({
    queryKey: ['claims', 'list', filter],
    queryFn: () => apiGet<ClaimList>('/claims', { ...filter, pageSize: 100 }),
  });

/** Idle until there is a pair or a date to go by. */
export const warrantyQuery = (variantId: string | undefined, billDate: string) =>
  queryOptions({
    queryKey: ['claims', 'warranty', variantId ?? '', billDate],
    queryFn:
      variantId || billDate
        ? () => apiGet<ClaimWarranty>('/claims/warranty', { variantId, billDate: billDate || undefined })
        : skipToken,
  });

export const fetchClaimInvoice = (numberOrId: string) =>
  apiGet<ClaimInvoice>('/claims/invoice', { q: numberOrId }, PAIR_IN_HAND);
export const fetchBillsByPair = (code: string) =>
  apiGet<BillsByPair>('/sales/invoices/by-pair', { code, limit: 10 }, PAIR_IN_HAND);
export const fetchBillsByMobile = (mobile: string) =>
  apiGet<InvoiceList>('/sales/invoices', { mobile, status: 'ACTIVE', pageSize: 20 });

export const createClaim = (request: NewClaimRequest) => apiPost<{ claim: SavedClaim }>('/claims', request);
export const cancelClaim = (id: string, reason: string) => apiPost<ClaimView>(path`/claims/${id}/cancel`, { reason });

export const supplierPendingQuery = queryOptions({
  queryKey: ['claims', 'supplier-pending'],
  queryFn: () => apiGet<SupplierClaimsPending>('/claims/supplier-pending'),
});

export const claimBatchesQuery = queryOptions({
  queryKey: ['claims', 'batches'],
  async queryFn() {
    const lists = await apiGet<ClaimBatch[] | { rows?: ClaimBatch[] | null }>('/claims/batches');
    return Array.isArray(lists) ? lists : (lists.rows ?? []);
  },
});

export const fetchClaimBatch = (id: string) => apiGet<ClaimBatchView>(path`/claims/batches/${id}`);

export function sendToSupplier(claimIds: string[], request: SendClaimRequest): Promise<ClaimBatchView> {
  const [only, another] = claimIds;
  return only && !another
    ? apiPost(path`/claims/${only}/supplier/send`, request)
    : apiPost('/claims/supplier/send', { ...request, claimIds });
}

export const acceptClaim = (id: string, request: AcceptClaimRequest) =>
  apiPost<ClaimView>(path`/claims/${id}/supplier/accept`, request);
export const rejectClaim = (id: string, request: RejectClaimRequest) =>
  apiPost<ClaimView>(path`/claims/${id}/supplier/reject`, request);
