/*
 * Small helpers shared by the purchasing pages: the query keys to refresh after a write, the right
 * to see cost, and two short texts.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

/** What a purchasing write may have changed: give it to a posting's `refresh`. */
export const refreshPurchasing = [
  'purchases',
  'suppliers',
  'purchase-orders',
  'purchase-returns',
  'consignment',
  'supplier-schemes',
  'article',
  'articles',
].map((key) => [key]);

export const useCanSeeCost = (): boolean => useCurrentStaffRights().special('seeCost');

/**
 * A missing or empty number comes back unchanged, so callers can hand the result straight to
 * joinParts.
 */
export const billNoText = (no: string | null | undefined) => no && t('purchases.billNoShort', { no });

/**
 * The sign picks the wording and the amount is shown without it: 500 reads as owed to the
 * supplier, -500 as an advance of 500, and 0 as settled.
 */
export function supplierBalanceText(balance: number): string {
  if (balance === 0) return t('purchases.balance.settled');
  return t(balance > 0 ? 'purchases.balance.youOwe' : 'purchases.balance.advance', {
    amount: formatRupees(Math.abs(balance)),
  });
}
