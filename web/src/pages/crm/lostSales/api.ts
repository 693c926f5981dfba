export interface LostSaleFilter extends DateRange {
  status: LostSaleStatus | '';
  reason: LostSaleReason | '';
}

export const lostSaleLogQuery = (filter: LostSaleFilter) =>
  queryOptions({
    queryKey: ['lost-sales', 'log', filter],
    queryFn: () => apiGet<LostSale[]>('/lost-sales', { ...filter, status: filter.status || undefined, reason: filter.reason || undefined }),
  });

export const lostSaleSummaryQuery = (range: DateRange) =>
  queryOptions({ queryKey: ['lost-sales', 'summary', range], queryFn: () => apiGet<LostSaleSummary>('/lost-sales/summary', range) });

export const sizeBackQuery = queryOptions({ queryKey: ['lost-sales', 'back'], queryFn: () => apiGet<SizeBackEntry[]>('/lost-sales/size-back') });

export const noteLostSale = (request: LostSaleRequest) => apiPost('/lost-sales', request);

export const markLostSaleInformed = (id: string) => apiPost(path`/lost-sales/${id}/informed`);

export const closeLostSale = (id: string) => apiPost(path`/lost-sales/${id}/close`, {});
