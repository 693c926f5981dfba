import type { JobReceiptRow } from '@mirvo/domain/api/production/jobWork.ts';
import type { WorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import type { MaterialMove, MaterialPurchaseRow } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrder, ProductionOrderRow } from '@mirvo/domain/api/production/orders.ts';
import type { RegisterReport } from '@mirvo/domain/api/production/reports.ts';
import { pick } from '#core/answers.ts';
import type { StoredMaterialPurchase, StoredMove, StoredOrder, StoredReceipt, StoredWork } from './records.ts';

export const orderRow = (order: StoredOrder): ProductionOrderRow =>
  pick(order, [
    'id',
    'number',
    'date',
    'status',
    'articleId',
    'articleNo',
    'articleName',
    'stages',
    'plannedEnd',
    'totalPairs',
    'goodPairs',
  ]);

export function orderAnswer(order: StoredOrder): ProductionOrder {
  const {
    sizes: _sizes,
    locationId: _locationId,
    progress: _progress,
    cost: _cost,
    cancelledOn: _on,
    ...answer
  } = order;
  return answer;
}

export const registerRow = (order: StoredOrder): RegisterReport['rows'][number] =>
  pick(order, [
    'number',
    'date',
    'articleNo',
    'articleName',
    'status',
    'totalPairs',
    'goodPairs',
    'secondsPairs',
    'rejectedPairs',
    'finishedOn',
    'estCostPerPair',
    'costPerPair',
  ]);

export const workRow = (entry: StoredWork): WorkEntry =>
  pick(entry, ['id', 'date', 'status', 'karigarName', 'stage', 'orderNo', 'pairs', 'ratePaise', 'amount']);

export const moveRow = (move: StoredMove): MaterialMove =>
  pick(move, ['id', 'date', 'type', 'qtyMilli', 'balanceMilli', 'refNo', 'note', 'unitCost', 'value']);

export const purchaseRow = ({ lines, ...purchase }: StoredMaterialPurchase): MaterialPurchaseRow => ({
  ...pick(purchase, ['id', 'number', 'status', 'supplierName', 'date', 'billNo', 'total', 'paid']),
  lines: lines.map((line) => pick(line, ['name', 'qtyMilli', 'unit'])),
});

export const receiptRow = (receipt: StoredReceipt): JobReceiptRow =>
  pick(receipt, ['id', 'date', 'receivedPairs', 'rejectedPairs', 'note', 'charges']);
