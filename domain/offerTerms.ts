import type { ArticleStatus } from './footwear.ts';
import type { ArticleKind } from './masters.ts';
import { comparable } from './text.ts';

export const OFFER_KINDS = [
  'PERCENT_OFF',
  'AMOUNT_OFF',
  'FIXED_PRICE',
  'BUY_X_GET_Y',
  'SECOND_PAIR_PERCENT',
  'COMBO',
  'BILL_VALUE',
] as const;
export type OfferKind = (typeof OFFER_KINDS)[number];

export const OFFER_SCOPES = ['ALL', 'BRAND', 'CATEGORY', 'ARTICLE', 'SEASON', 'CLEARANCE'] as const;

export const OFFER_STATES = ['RUNNING', 'UPCOMING', 'ENDED', 'OFF'] as const;
export type OfferState = (typeof OFFER_STATES)[number];

export interface OfferScope {
  type: (typeof OFFER_SCOPES)[number];
  /** Brand, category or article ids, or season names. */
  ids?: string[] | null;
  excludeArticleIds?: string[] | null;
  excludeBrandIds?: string[] | null;
  excludeCategoryIds?: string[] | null;
}

/** What pricing reads of an offer. */
export interface OfferTerms {
  id: string;
  name: string;
  kind: OfferKind;
  scope?: OfferScope | null;
  /** The add-on items of a COMBO. */
  comboScope?: OfferScope | null;
  valueBp?: number | null;
  /** Off each pair, the price of each pair, the price of a combo or off the bill, by kind. */
  amount?: number | null;
  buyQty?: number | null;
  getQty?: number | null;
  /** Matching pairs over the whole bill. */
  minQty?: number | null;
  minBillValue?: number | null;
  maxDiscount?: number | null;
  startDate?: string | null;
  endDate?: string | null;
  /** 0 is Sunday. */
  days?: number[] | null;
  fromTime?: string | null;
  toTime?: string | null;
  /** Higher wins. */
  priority?: number;
  /** Adds to other offers instead of competing with them. */
  stackable?: boolean;
  active?: boolean;
  couponOnly?: boolean;
}

export interface OfferLineInput {
  articleId: string;
  brandId?: string | null;
  categoryId?: string | null;
  season?: string | null;
  status?: ArticleStatus;
  kind?: ArticleKind;
  qty: number;
  unitPrice: number;
  manualDiscount?: number;
  /** Seconds are already marked down and get no offer. */
  noOffer?: boolean;
}

/** Group offers price several pairs together, and so take whole lines away from per-pair offers. */
export function isGroupOffer({ kind }: Pick<OfferTerms, 'kind'>): boolean {
  return kind === 'BUY_X_GET_Y' || kind === 'SECOND_PAIR_PERCENT' || kind === 'COMBO';
}

const lists = (ids: string[] | null | undefined, id: string | null | undefined) => !!id && !!ids && ids.includes(id);

export function offerScopeMatches(scope: OfferScope | null | undefined, line: OfferLineInput): boolean {
  if (
    !scope ||
    lists(scope.excludeArticleIds, line.articleId) ||
    lists(scope.excludeBrandIds, line.brandId) ||
    lists(scope.excludeCategoryIds, line.categoryId)
  ) {
    return false;
  }
  switch (scope.type) {
    case 'ALL':
      return true;
    case 'BRAND':
      return lists(scope.ids, line.brandId);
    case 'CATEGORY':
      return lists(scope.ids, line.categoryId);
    case 'ARTICLE':
      return lists(scope.ids, line.articleId);
    case 'SEASON': {
      const season = comparable(line.season ?? '');
      return season !== '' && !!scope.ids?.some((name) => comparable(name) === season);
    }
    case 'CLEARANCE':
      return line.status === 'CLEARANCE';
    default:
      return false;
  }
}

/** Both ends of every range count. A daily window that ends before it starts runs over midnight. */
export function isOfferRunning(offer: OfferTerms, date: string, time?: string | null): boolean {
  if (offerStateOn(offer, date) !== 'RUNNING') return false;
  if (offer.days?.length && !offer.days.includes(new Date(date).getUTCDay())) return false;
  const { fromTime, toTime } = offer;
  if (!time || !fromTime || !toTime) return true;
  return fromTime <= toTime ? fromTime <= time && time <= toTime : time >= fromTime || time <= toTime;
}

/** By its dates alone: a Sunday offer is RUNNING all week. */
export function offerStateOn(offer: OfferTerms, date: string): OfferState {
  if (offer.active === false) return 'OFF';
  if (offer.startDate && date < offer.startDate) return 'UPCOMING';
  return offer.endDate && date > offer.endDate ? 'ENDED' : 'RUNNING';
}
