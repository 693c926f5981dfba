import type {
  ConsignmentDocument,
  ConsignmentReport,
  ConsignmentSettlementPreview,
  ReturnConsignmentRequest,
  SettleConsignmentRequest,
} from '@mirvo/domain/api/consignment.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';

/** Of one supplier with its lots and documents, or the totals of all. */
export const consignmentReportQuery = (supplierId = '') =>
  queryOptions({
    queryKey: ['consignment', 'report', supplierId],
    queryFn: () => apiGet<ConsignmentReport>('/consignment/report', { supplierId: supplierId || undefined }),
  });

/** Not kept once its dialog closes: what is confirmed must be what has sold by now. */
export const settlementQuery = (supplierId: string) =>
  queryOptions({
    queryKey: ['consignment', 'settlement', supplierId],
    queryFn: () => apiGet<ConsignmentSettlementPreview>('/consignment/settlement', { supplierId }),
    gcTime: 0,
    retry: false,
  });

export const settleConsignment = (request: SettleConsignmentRequest) =>
  apiPost<ConsignmentDocument>('/consignment/settlements', request);

export const returnConsignment = (request: ReturnConsignmentRequest) =>
  apiPost<ConsignmentDocument>('/consignment/returns', request);
