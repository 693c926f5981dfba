/*
 * Holds the requests for offers, coupons, loyalty points and gift vouchers. Reads are query
 * options whose keys decide how far a refresh reaches: ['vouchers'] covers the filtered lists as
 * well as single vouchers. Writes only send the request and leave refreshing to the caller.
 */
import type {
  AdjustPointsRequest,
  Coupon,
  GiftVoucher,
  GiftVoucherView,
  IssueVoucherRequest,
  LoyaltyAccount,
  Offer,
  SaveCouponRequest,
  SaveOfferRequest,
} from '@mirvo/domain/api/offers.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';
import { unlessBlank } from '#ui/typedText.ts';

export const offerListQuery = queryOptions({ queryKey: ['offers', 'list'], queryFn: () => apiGet<Offer[]>('/offers') });

/**
 * Creates or updates depending on the id: with one it replaces that offer by PUT, without one it
 * posts a new offer. An empty id counts as none.
 */
export const saveOffer = (id: string | undefined, request: SaveOfferRequest) =>
  id ? apiPut<Offer>(path`/offers/${id}`, request) : apiPost<Offer>('/offers', request);

export const deleteOffer = (id: string) => apiDelete(path`/offers/${id}`);

export const couponListQuery = queryOptions({
  queryKey: ['offers', 'coupons'],
  queryFn: () => apiGet<Coupon[]>('/coupons'),
});

/**
 * Chooses between PUT and POST by the id, as saveOffer does.
 */
export const saveCoupon = (id: string | undefined, request: SaveCouponRequest) =>
  id ? apiPut<Coupon>(path`/coupons/${id}`, request) : apiPost<Coupon>('/coupons', request);

export const deleteCoupon = (id: string) => apiDelete(path`/coupons/${id}`);

export const loyaltyAccountQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['loyalty', customerId],
    queryFn: () => apiGet<LoyaltyAccount>(path`/loyalty/${customerId}`),
  });

/**
 * The points in the request carry a sign, with a minus for removal. The id in the request belongs
 * to the adjustment, while the customer's id goes into the path.
 */
export const adjustPoints = (customerId: string, request: AdjustPointsRequest) =>
  apiPost<LoyaltyAccount>(path`/loyalty/${customerId}/adjust`, request, WITH_OWN_ID);

/**
 * Each pair of search text and switch has its own cache entry. The previous list stays visible
 * until the next one arrives, so it does not vanish between keystrokes.
 */
export const voucherListQuery = (search: string, openOnly: boolean) =>
  queryOptions({
    queryKey: ['vouchers', search, openOnly],
    // The switch is sent as 1 or not at all, so off means no restriction and not "closed only".
    queryFn: () => apiGet<GiftVoucher[]>('/vouchers', { q: unlessBlank(search), open: openOnly ? 1 : undefined }),
    placeholderData: keepPreviousData,
  });

/**
 * Cannot clash with a list, even one searched for 'one': the third part of the key is a string
 * here and a boolean there.
 */
export const voucherQuery = (id: string) =>
  queryOptions({ queryKey: ['vouchers', 'one', id], queryFn: () => apiGet<GiftVoucherView>(path`/vouchers/${id}`) });

export const issueVoucher = (request: IssueVoucherRequest) => apiPost<GiftVoucher>('/vouchers', request);

export const cancelVoucher = (id: string, reason: string) =>
  apiPost<GiftVoucher>(path`/vouchers/${id}/cancel`, { reason });
