import type { KarigarWorkEntry, WorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { isOpenOrder } from '@mirvo/domain/production.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { namedMoney, postingDate, requireStage } from './checks.ts';
import { correctCost } from './finishOrder.ts';
import { getKarigar, usualRate } from './karigars.ts';
import { workedOrder } from './orders.ts';
import { productionOrders, workEntries } from './records.ts';
import { moveStage } from './stages.ts';

const sourceOf = ({ id, date, orderNo, stage, pairs }: WorkEntry) => ({
  refType: 'karigar_work',
  refId: id,
  refNo: orderNo,
  date,
  noteCode: 'KARIGAR_WAGE' as const,
  noteParams: { stage, pairs },
});

export function postWork(shop: ShopContext, request: KarigarWorkEntry): WorkEntry {
  const { id, karigarId, orderId = null, stage, sizes = [] } = request;
  const date = postingDate(shop, request.date);
  const { name } = getKarigar(shop, karigarId);
  const pairs = request.pairs ?? pairsIn(sizes);
  if (pairs === 0) throw refusal('PAIRS_INVALID');
  if (sizes.length > 0 && pairs !== pairsIn(sizes)) throw refusal('PAIRS_MISMATCH');

  const order = orderId ? workedOrder(shop, orderId, date) : null;
  requireStage(order?.stages ?? shop.settings.productionStages, stage);
  if (order) moveStage(shop, order, stage, sizes);

  const ratePaise = namedMoney(shop, request.ratePaise) ?? usualRate(shop, karigarId, stage);
  const entry = workEntries.insert(shop, {
    id,
    date,
    status: 'ACTIVE',
    karigarId,
    karigarName: name,
    orderId,
    orderNo: order?.number ?? null,
    stage,
    pairs,
    sizes,
    ratePaise,
    amount: pairs * ratePaise,
  });
  supplierLedger.post(shop, sourceOf(entry), {
    partyId: karigarId,
    account: 'MONEY',
    type: 'WAGES',
    amount: entry.amount,
  });
  audit(shop, 'WORK_ENTRY', { karigar: name, stage, pairs, number: entry.orderNo }, { entityId: id });
  shop.emit('karigar.changed');
  return entry;
}

/** The wages are taken back on the day of the work, so that no period shows work that was never done. */
export function cancelWork(shop: ShopContext, id: string, reason: string): void {
  const entry = workEntries.get(shop, id);
  const { karigarName, stage, pairs, sizes } = entry;
  if (entry.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  const order = productionOrders.find(shop, entry.orderId);
  if (order && isOpenOrder(order))
    moveStage(
      shop,
      order,
      stage,
      sizes.map((cell) => ({ ...cell, qty: -cell.qty })),
      { lenient: true },
    );

  workEntries.update(shop, id, { status: 'CANCELLED' });
  supplierLedger.reverse(shop, { ...sourceOf(entry), note: reason }, 'WAGES_CANCEL');
  correctCost(shop, entry.orderId);
  audit(shop, 'WORK_ENTRY_CANCEL', { karigar: karigarName, stage, pairs, reason }, { entityId: id });
  shop.emit('karigar.changed');
}
