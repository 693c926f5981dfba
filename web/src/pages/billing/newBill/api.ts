import type { OldestStock } from '@mirvo/domain/api/articles.ts';
import type { Estimate, EstimateConversion } from '@mirvo/domain/api/invoices.ts';
import type { Offer } from '@mirvo/domain/api/offers.ts';
import type {
  AddOn,
  BillHold,
  HoldRequest,
  LostSaleRequest,
  ResumedHold,
  SaleLookup,
  SalePreview,
  SaleRequest,
} from '@mirvo/domain/api/sales.ts';
import { queryOptions } from '@tanstack/react-query';
import { isApiErrorCode } from '#platform/apiError.ts';
import { sendAs } from '#platform/attempts.ts';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { randomUuid } from '#platform/uuid.ts';
import type { BillCart } from '#topics/cart/cart.ts';

/** What a queue waits for is given up early. Each of these may be asked again, or was kept all the same. */
export const AT_THE_COUNTER = { timeout: 5000 };

export const lookUpCode = (code: string) => apiGet<SaleLookup>('/sales/lookup', { code }, AT_THE_COUNTER);
export const previewSale = (request: SaleRequest) => apiPost<SalePreview>('/sales/preview', request, AT_THE_COUNTER);
export const postLostSale = (request: LostSaleRequest) => apiPost('/lost-sales', request);

/**
 * For a cart that went out before without an answer, and has changed since. It is entered a second time, which harms nobody:
 * better that than to lose its last pair.
 */
async function postCart<Answer>(address: string, cart: { id: string }): Promise<Answer> {
  const post = (id: string) => apiPost<Answer>(address, { ...cart, id }, AT_THE_COUNTER);
  return sendAs(cart.id, () => post(cart.id)).catch((error: unknown) => {
    if (!isApiErrorCode(error, 'ID_CONFLICT')) throw error;
    return post(randomUuid());
  });
}

export const postEstimate = (request: Omit<SaleRequest, 'estimateId'>) =>
  postCart<Estimate>('/sales/estimates', request);
export const convertEstimate = (id: string) => apiPost<EstimateConversion>(path`/sales/estimates/${id}/convert`);

export const postHold = (request: HoldRequest<BillCart>) => postCart('/sales/holds', request);
/** Waited for: a server may have let go of the bill when it sends it. */
export const resumeHold = (id: string) => apiPost<ResumedHold<unknown>>(path`/sales/holds/${id}/resume`);
export const deleteHold = (id: string) => apiDelete(path`/sales/holds/${id}`);

// The counter works without any of these, so none is worth a retry.

export const holdsQuery = queryOptions({
  queryKey: ['sales', 'holds'],
  queryFn: () => apiGet<BillHold[]>('/sales/holds', { mine: 1 }),
  retry: false,
});

export const runningOffersQuery = queryOptions({
  queryKey: ['offers', 'running'],
  queryFn: () => apiGet<Offer[]>('/offers/running'),
  staleTime: 60_000,
  retry: false,
});

export const addOnsQuery = (variantIds: string) =>
  queryOptions({
    queryKey: ['sales', 'addons', variantIds],
    queryFn: () => apiGet<AddOn[]>('/sales/addons', { variantIds }),
    staleTime: 30_000,
    retry: false,
  });

export const oldestStockQuery = (variantId: string, locationId?: string) =>
  queryOptions({
    queryKey: ['stockops', 'oldest', variantId, locationId ?? ''],
    queryFn: () => apiGet<OldestStock>('/stockops/oldest', { variantId, locationId }),
    staleTime: 300_000,
    retry: false,
  });
