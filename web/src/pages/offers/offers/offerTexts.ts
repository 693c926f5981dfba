/*
 * Words an offer for display: what it gives, what it applies to, and on which terms. The three
 * functions are independent of each other and take the translate function as an argument, so they
 * work outside a component too. Amounts and percentages are formatted before they go into a
 * message, and a missing value is formatted as zero.
 */
import type { Offer } from '@mirvo/domain/api/offers.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import type { OfferScope } from '@mirvo/domain/offerTerms.ts';
import type { Translate } from '#platform/messages.ts';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { exactRupees } from '#ui/rupees.ts';

export function offerSummaryText(t: Translate, offer: Omit<Offer, 'id'>): string {
  const { kind, valueBp, amount, buyQty: buy, getQty: get } = offer;
  const percent = formatPercent(valueBp ?? 0);
  const money = exactRupees(amount ?? 0);
  // The cases cover the whole of OfferKind, so there is no default. With strict null checks, a
  // kind added without a case here fails to compile.
  switch (kind) {
    case 'PERCENT_OFF':
    case 'SECOND_PAIR_PERCENT':
      return t(`offers.sum.${kind}`, { value: percent });
    case 'AMOUNT_OFF':
    case 'FIXED_PRICE':
      return t(`offers.sum.${kind}`, { value: money });
    case 'BUY_X_GET_Y':
      // 10,000 basis points are 100%, which makes the extra items free and needs no percentage in
      // the text. 5000 gives the text with 50%; null or 10,000 gives the plain one.
      return t(valueBp != null && valueBp < 10_000 ? 'offers.sum.BUY_X_GET_Y_PCT' : 'offers.sum.BUY_X_GET_Y', {
        buy,
        get,
        value: percent,
      });
    case 'COMBO':
      // An amount of 0 counts as not set, the same test that offerDraft uses to pick the choice,
      // so text and form agree.
      return amount ? t('offers.sum.COMBO_PRICE', { value: money }) : t('offers.sum.COMBO_PCT', { value: percent });
    case 'BILL_VALUE':
      return t(amount ? 'offers.sum.BILL_AMOUNT' : 'offers.sum.BILL_PCT', {
        value: amount ? money : percent,
        min: exactRupees(offer.minBillValue ?? 0),
      });
  }
}

type MasterNames = Record<'brandName' | 'categoryName', (id: string) => string>;

/**
 * Lists names for brands, categories and seasons, but only a count for articles. Without a scope
 * the text is empty.
 */
export function offerScopeText(t: Translate, scope: OfferScope | null | undefined, masters: MasterNames): string {
  if (!scope) return '';
  const { type } = scope;
  const ids = scope.ids ?? [];
  if (type === 'ARTICLE') return t('offers.scope.articles', { count: ids.length });
  // Both lookups run whatever the type is, so each must cope with ids of the other sort. They are
  // also passed straight to map, so they receive the index as a second argument and must ignore
  // it.
  const names: Partial<Record<string, string[]>> = {
    BRAND: ids.map(masters.brandName),
    CATEGORY: ids.map(masters.categoryName),
    SEASON: ids,
  };
  // A type without an entry above, such as ALL, and a list whose names are all blank both fall
  // back to the general label of the type.
  return (names[type] ?? []).filter(Boolean).join(', ') || t(`offers.scope.${type}`);
}

export function offerTermsText(t: Translate, { startDate, endDate, couponOnly, stackable }: Offer): string {
  // An open side shows as '…', so an offer with only an end date still reads as a range. With
  // neither date, this object is not used.
  const dates = { from: formatDateOrBlank(startDate) || '…', to: formatDateOrBlank(endDate) || '…' };
  return joinParts(
    startDate || endDate ? t('offers.dates', dates) : t('offers.noDates'),
    couponOnly && t('offers.withCoupon'),
    stackable && t('offers.stacks'),
  );
}
