/*
 * Keeps production workers as supplier records whose kind is not SUPPLIER, with their stage rates
 * in a separate record under the same id. A save goes through the supplier record first, then the
 * rate card, because a new worker has no id until then. Reads join those records with daily work
 * entries, job receipts and the supplier ledger. The list builds its totals once for the whole
 * shop and looks them up by worker id.
 */
import type { StageRate } from '@mirvo/domain/api/production/boms.ts';
import {
  type Karigar,
  type KarigarDetail,
  type KarigarListRow,
  type SaveKarigarRequest,
  saveKarigarRequest,
} from '@mirvo/domain/api/production/karigars.ts';
import { saveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import { weekStartIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_JOB_STATUSES, WORKER_KINDS } from '@mirvo/domain/production.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { namedMoney, requireStage } from './checks.ts';
import { jobRows, listJobs } from './jobViews.ts';
import { jobReceipts, rateCards, workEntries } from './records.ts';
import { workRow } from './views.ts';

/**
 * Caps the work entries and the jobs of one worker's detail separately, so an answer can hold 50
 * of both.
 */
const RECENT_WORK = 50;

/**
 * Picks the fields by name, so other supplier fields reach neither the answers nor the before and
 * after of the audit.
 */
const karigarOf = ({ id, name, kind, phone, address, notes }: Karigar): Karigar => ({
  id,
  name,
  kind,
  phone,
  address,
  notes,
});

/**
 * Refuses a plain supplier, so passing an id through here also proves that it may be used as a
 * worker.
 */
export function getKarigar(shop: ShopContext, id: string): Karigar {
  const party = suppliers.get(shop, id);
  if (party.kind === 'SUPPLIER') throw refusal('NOT_A_KARIGAR');
  return karigarOf(party);
}

export const allKarigars = (shop: ShopContext): Karigar[] =>
  suppliers.list(shop, { where: { kind: { in: WORKER_KINDS } }, orderBy: 'name' }).map(karigarOf);

/** The worker's own rate for the stage, else the shop's. */
export function usualRate(shop: ShopContext, karigarId: string, stage: string): number {
  // A row on the worker's card wins even at 0, because the fallback tests for the row and not for
  // the amount. A stage found in neither place gives 0.
  const own = rateCards.find(shop, karigarId)?.rates.find((rate) => rate.stage === stage);
  return (own ?? shop.settings.productionStages.find(({ code }) => code === stage))?.ratePaise ?? 0;
}

function saveRateCard(shop: ShopContext, { id, name }: Karigar, rates: StageRate[]): void {
  const before = rateCards.find(shop, id);
  // The comparison depends on order, so the same rates rearranged count as a change. No card
  // equals an empty list, and an unchanged card skips the stage check below.
  if (JSON.stringify(rates) === JSON.stringify(before?.rates ?? [])) return;
  for (const { stage } of rates) requireStage(shop.settings.productionStages, stage);
  const after = rateCards.put(shop, { id, rates });
  audit(shop, 'KARIGAR_RATES', { karigar: name }, { entityId: id, before, after });
}

export function saveKarigar(shop: ShopContext, request: SaveKarigarRequest): Karigar {
  const { id, rates, ...fields } = saveKarigarRequest.parse(request);
  requireRight(shop, ['production', id ? 'edit' : 'create']);
  // Reading through getKarigar stops an edit from reaching a plain supplier.
  const before = id ? getKarigar(shop, id) : undefined;
  const after = karigarOf(
    id
      ? suppliers.update(shop, id, fields)
      : suppliers.add(shop, {
          ...saveSupplierRequest.parse({ ...fields, gstType: 'UNREGISTERED' }),
          createdAt: shop.now,
        }),
  );
  audit(
    shop,
    before ? 'SUPPLIER_EDIT' : 'SUPPLIER_CREATE',
    { kind: after.kind, name: after.name },
    { entityId: after.id, before, after },
  );

  // Leaving rates out keeps the card as it is, while an empty list replaces it with no rates.
  if (rates) saveRateCard(shop, after, namedMoney(shop, rates));
  shop.emit('karigar.changed');
  return after;
}

/** Daily work and pairs received from job work, oldest first. */
export function workDone(shop: ShopContext, date: { from: string; to: string }, karigarId?: string) {
  const daily = workEntries.list(shop, { where: { date, karigarId, status: 'ACTIVE' } });
  const received = jobReceipts.list(shop, { where: { date, workerId: karigarId } }).map((receipt) => ({
    karigarId: receipt.workerId,
    date: receipt.date,
    stage: receipt.process ?? 'OTHER',
    orderNo: receipt.orderNo,
    pairs: receipt.receivedPairs,
    amount: receipt.charges,
  }));
  // Receipts that brought back only material have no pairs and no charge, and drop out here. The
  // sort is stable, so on one date daily work stays ahead of receipts.
  return [...daily, ...received]
    .filter((work) => work.pairs + work.amount > 0)
    .toSorted((a, b) => a.date.localeCompare(b.date));
}

export function listKarigars(shop: ShopContext): KarigarListRow[] {
  const balances = supplierLedger.balancesByParty(shop);
  const thisWeek = Map.groupBy(
    workDone(shop, { from: weekStartIst(shop.today), to: shop.today }),
    (work) => work.karigarId,
  );
  const openJobs = Map.groupBy(listJobs(shop, { status: { in: OPEN_JOB_STATUSES } }), (job) => job.workerId);
  return allKarigars(shop).map((karigar) => ({
    karigar,
    balance: balances.get(karigar.id)?.MONEY ?? 0,
    weekPairs: sumOf(thisWeek.get(karigar.id) ?? [], (work) => work.pairs),
    pairsOutside: sumOf(openJobs.get(karigar.id) ?? [], (job) => job.pairsOutside),
  }));
}

/**
 * The worker is read first, so a plain supplier's id is refused before the rest is gathered.
 */
export const karigarDetail = (shop: ShopContext, id: string): KarigarDetail => ({
  karigar: getKarigar(shop, id),
  balance: supplierBalance(shop, id),
  rates: rateCards.find(shop, id)?.rates ?? [],
  work: workEntries
    .list(shop, { where: { karigarId: id }, orderBy: '-date', newestFirst: true, limit: RECENT_WORK })
    .map(workRow),
  jobs: jobRows(shop, { workerId: id }, RECENT_WORK),
});
