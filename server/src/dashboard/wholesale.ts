/*
 * Sums up what wholesale parties owe the shop and which orders and approval challans are still
 * open.
 */
import { OPEN_CHALLAN_STATUSES, OPEN_ORDER_STATUSES } from '@mirvo/domain/wholesale.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { sumField } from '#sales/figures.ts';
import { partyRows } from '#wholesale/partyViews.ts';
import { challans, salesOrders } from '#wholesale/records.ts';

export function wholesalePosition(shop: ShopContext) {
  // Parties with nothing due are not asked for, so the number below counts debtors. The overdue
  // amount needs its own right, the number of overdue parties does not.
  const owing = partyRows(shop, { onlyDue: true });
  return {
    parties: owing.length,
    outstanding: sumField(owing, 'outstanding'),
    overdueParties: owing.filter(({ overdue }) => overdue > 0).length,
    overdue: shop.special('seeTotals') ? sumField(owing, 'overdue') : undefined,
    pendingOrders: salesOrders.count(shop, { where: { status: { in: OPEN_ORDER_STATUSES } } }),
    approvalChallans: challans.count(shop, { where: { kind: 'APPROVAL', status: { in: OPEN_CHALLAN_STATUSES } } }),
  };
}
