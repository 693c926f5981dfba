/*
 * Takes a job through its life: created and sent, sent more, received in parts, then closed or
 * cancelled. Each step first checks that the job is open and the request fits it, then moves
 * material, posts money to the worker's ledger and updates the job's cells. In a cell, qty is all
 * that was sent, outside what is still with the worker, and spoilt what was rejected or lost.
 * Receipts also move pairs on through the order's stages, and a close may correct the cost of a
 * finished order.
 */
import type {
  CloseJobRequest,
  JobIssueRequest,
  JobWorkReceipt,
  NewJobRequest,
} from '@mirvo/domain/api/production/jobWork.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { findCell, isOpenJob, type PairCell } from '@mirvo/domain/production.ts';
import { articles } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { namedMoney, postingDate, requireDistinctCells, requireStage } from './checks.ts';
import { correctCost } from './finishOrder.ts';
import { jobMaterials, pairsOutside } from './jobViews.ts';
import { getKarigar, usualRate } from './karigars.ts';
import { openOrder, requireMadeCells, workedOrder } from './orders.ts';
import { jobReceipts, jobWorks, type StoredJob, type StoredOrder } from './records.ts';
import { moveStage, orderedPairs } from './stages.ts';
import { moveMaterial, takeMaterialBack } from './store.ts';

/**
 * The reference under which a step's material and money are booked. It names the order as well as
 * the job. Without a date in the request, today is used.
 */
function sourceOf(
  shop: ShopContext,
  { id, number, orderId, date: sentOn }: StoredJob,
  { note, ...request }: Pick<CloseJobRequest, 'date' | 'note'>,
) {
  const date = postingDate(shop, request.date);
  // Nothing can be booked on a job before the day it was created.
  if (date < sentOn) throw refusal('WORK_DATE_INVALID');
  return { refType: 'job_work', refId: id, refNo: number, orderId, date, note };
}

function openJob(shop: ShopContext, id: string): StoredJob {
  const job = jobWorks.get(shop, id);
  if (!isOpenJob(job)) throw refusal(job.status === 'CLOSED' ? 'JOB_CLOSED' : 'ALREADY_CANCELLED');
  // Callers count on this signal and send none of their own; createJob, which doesn't come through
  // here, sends its own.
  shop.emit('jobwork.changed');
  return job;
}

function cellOnJob(job: StoredJob, { colour, size }: Omit<PairCell, 'qty'>) {
  // The cells are fixed when the job is created, so a later issue can add pairs to them but no new
  // colour or size.
  const cell = findCell(job.pairs, { colour, size });
  if (!cell) throw refusal('CELL_NOT_IN_JOB', { colour, size });
  return cell;
}

/**
 * A cell has no spoilt figure until a receipt or the close sets one, so a missing one counts as 0.
 */
const spoilt = (cell: StoredJob['pairs'][number], more = 0) => (cell.spoilt ?? 0) + more;

/** The same pairs may go out once for each kind of work, and others in place of those that were spoilt. */
function requireWithinOrder(
  shop: ShopContext,
  order: StoredOrder,
  { process }: StoredJob,
  cells: readonly PairCell[],
): void {
  // Only jobs for the same process count against each other, and a cancelled job no longer uses up
  // any of the order.
  const sameWork = jobWorks.list(shop, { where: { orderId: order.id, process, status: { not: 'CANCELLED' } } });
  for (const { colour, size, qty } of cells) {
    const ordered = orderedPairs(order, { colour, size });
    const cellsSent = sameWork.flatMap((job) => findCell(job.pairs, { colour, size }) ?? []);
    // Spoilt pairs make room for others: of 20 ordered and 20 sent, 3 rejected leave 17 counted,
    // so 3 more may go out.
    const alreadySent = sumOf(cellsSent, (cell) => cell.qty - spoilt(cell));
    if (alreadySent + qty > ordered) throw refusal('JOB_EXCEEDS_ORDER', { colour, size, ordered, alreadySent });
  }
}

/**
 * Serves both the first issue and later ones, with all checks on pairs made before any material
 * moves.
 */
function send(shop: ShopContext, job: StoredJob, request: JobIssueRequest): void {
  const { materials = [], pairs = [] } = request;
  if (materials.length + pairs.length === 0) throw refusal('JOB_EMPTY');
  requireDistinctCells(pairs);
  for (const cell of pairs) cellOnJob(job, cell);
  if (job.orderId) requireWithinOrder(shop, workedOrder(shop, job.orderId), job, pairs);

  const source = sourceOf(shop, job, request);
  // Negative, as the material leaves the store.
  for (const { materialId, qtyMilli } of materials)
    moveMaterial(shop, source, { materialId, type: 'ISSUE', qtyMilli: -qtyMilli });
  jobWorks.update(shop, job.id, {
    sentPairs: job.sentPairs + pairsIn(pairs),
    pairs: job.pairs.map((cell) => {
      // A cell that this issue doesn't mention gets 0 more and stays as it was.
      const more = findCell(pairs, cell)?.qty ?? 0;
      return { ...cell, qty: cell.qty + more, outside: cell.outside + more };
    }),
  });
}

export function createJob(shop: ShopContext, request: NewJobRequest): StoredJob {
  const {
    id,
    workerId,
    orderId = null,
    process = null,
    description = null,
    expectedDate = null,
    note = null,
    pairs = [],
  } = request;
  const worker = getKarigar(shop, workerId);
  const order = orderId ? openOrder(shop, orderId) : null;
  // The order's article wins over one named in the request.
  const articleId = order?.articleId ?? request.articleId ?? null;
  const article = articleId ? articles.get(shop, articleId) : null;
  if (!article && pairs.length > 0) throw refusal('ARTICLE_REQUIRED');
  // Pairs for an order are checked against that order in send, so only a job without one needs
  // this check.
  if (article && !order) requireMadeCells(shop, article, pairs);
  // An order is held to its own stages, other jobs to those in the shop's settings.
  if (process) requireStage(order?.stages ?? shop.settings.productionStages, process);

  const { number } = takeNumber(shop, 'JW');
  // The cells start at 0 although pairs were asked for, because send adds them; filling them in
  // here would count them twice. The rate is the one named, else the worker's usual rate for the
  // process, else null.
  const job = jobWorks.insert(shop, {
    id,
    number,
    date: shop.today,
    status: 'OPEN',
    workerId,
    workerName: worker.name,
    orderId,
    orderNo: order?.number ?? null,
    articleId,
    articleNo: article?.articleNo ?? null,
    process,
    description,
    expectedDate,
    note,
    ratePaise: namedMoney(shop, request.ratePaise) ?? (process ? usualRate(shop, workerId, process) : null),
    pairs: pairs.map(({ colour, size }) => ({ colour, size, qty: 0, outside: 0 })),
    sentPairs: 0,
    receivedPairs: 0,
    rejectedPairs: 0,
    lostPairs: 0,
    charges: 0,
    deducted: 0,
    shortage: [],
    closedOn: null,
    closeNote: null,
    cancelReason: null,
  });
  send(shop, job, request);
  audit(
    shop,
    'JOB_WORK_ISSUE',
    { number, karigar: worker.name, pairs: pairsIn(pairs), materials: request.materials?.length ?? 0 },
    { entityId: id },
  );
  shop.emit('jobwork.changed');
  // Read again, so that the answer includes the quantities send has written.
  return jobWorks.get(shop, id);
}

export function sendMore(shop: ShopContext, id: string, request: JobIssueRequest): void {
  const job = openJob(shop, id);
  send(shop, job, request);
  audit(shop, 'JOB_WORK_ISSUE_MORE', { number: job.number }, { entityId: id });
}

/** Good pairs that come back from a stage of an order have passed that stage. */
export function receiveJob(shop: ShopContext, id: string, request: JobWorkReceipt): void {
  const job = openJob(shop, id);
  const { number, workerId, process, orderId, orderNo } = job;
  const { pairs = [], materialsReturned = [], note = null } = request;
  const received = sumOf(pairs, (cell) => cell.received);
  const rejected = sumOf(pairs, (cell) => cell.rejected);
  // A receipt of material alone is allowed, and so is one where every pair was rejected.
  if (received + rejected + materialsReturned.length === 0) throw refusal('RECEIPT_EMPTY');
  requireDistinctCells(pairs);
  for (const cell of pairs) {
    const { colour, size, outside } = cellOnJob(job, cell);
    // Good and rejected pairs both use up what is outside: with 10 outside, 8 received and 3
    // rejected are refused.
    if (cell.received + cell.rejected > outside)
      throw refusal('RECEIPT_EXCEEDS_BALANCE', { colour, size, pairsLeft: outside });
  }

  const source = sourceOf(shop, job, request);
  // Rejected pairs earn nothing unless charges are named: 8 received and 2 rejected at 1500 make
  // 12000. A job without a rate comes to 0.
  const charges = namedMoney(shop, request.charges) ?? received * (job.ratePaise ?? 0);
  takeMaterialBack(shop, source, materialsReturned);
  supplierLedger.post(
    shop,
    { ...source, noteCode: 'JOB_CHARGES', noteParams: { pairs: received } },
    { partyId: workerId, account: 'MONEY', type: 'JOB_CHARGES', amount: charges },
  );
  // Rejected pairs don't pass the stage, and a job without an order or a process has no stage to
  // move.
  if (orderId && process && received > 0) {
    const good = pairs.map((cell) => ({ ...cell, qty: cell.received }));
    moveStage(shop, openOrder(shop, orderId), process, good, { lenient: true });
  }
  jobReceipts.insert(shop, {
    id: request.id,
    jobId: id,
    workerId,
    process,
    orderNo,
    date: source.date,
    receivedPairs: received,
    rejectedPairs: rejected,
    charges,
    note,
  });
  // The status changes even if only material came back, after which the job can be closed but not
  // cancelled.
  jobWorks.update(shop, id, {
    status: 'PARTLY_RECEIVED',
    receivedPairs: job.receivedPairs + received,
    rejectedPairs: job.rejectedPairs + rejected,
    charges: job.charges + charges,
    pairs: job.pairs.map((cell) => {
      const back = findCell(pairs, cell);
      if (!back) return cell;
      // Both kinds leave the worker, but only rejected ones become spoilt. From 10 outside, 8
      // received and 1 rejected leave 1 outside and 1 spoilt, while qty stays 10.
      const outside = cell.outside - back.received - back.rejected;
      return { ...cell, outside, spoilt: spoilt(cell, back.rejected) };
    }),
  });
  audit(shop, 'JOB_WORK_RECEIVE', { number, karigar: job.workerName, received, rejected }, { entityId: id });
}

export function closeJob(shop: ShopContext, id: string, request: CloseJobRequest): void {
  const job = openJob(shop, id);
  const source = sourceOf(shop, job, request);
  // Must use the job as it was while open, as jobMaterials shows nothing outside for a closed one.
  const sent = jobMaterials(shop, job);
  const shortage = (request.materialShort ?? []).map((short) => {
    const material = sent.find(({ materialId }) => materialId === short.materialId);
    // What is reported short can't exceed what is still outside. It is only noted on the job; no
    // material moves here.
    if (!material || short.qtyMilli > material.outsideMilli) throw refusal('SHORTAGE_EXCEEDS_ISSUE');
    return { ...short, name: material.name };
  });

  const lost = pairsOutside(job);
  // Nothing is deducted unless an amount is named, however many pairs are lost.
  const deducted = namedMoney(shop, request.deductPaise) ?? 0;
  // False when no pairs are lost, and spreading false adds nothing, so the entry then carries no
  // such note.
  const why = lost > 0 && { noteCode: 'JOB_PAIRS_SHORT' as const, noteParams: { pairs: lost } };
  // Negative, since it lowers what the worker is owed; accountFigures shows it as recovered.
  supplierLedger.post(
    shop,
    { ...source, ...why },
    { partyId: job.workerId, account: 'MONEY', type: 'JOB_LOSS', amount: -deducted },
  );
  // Pairs that never came back become spoilt, which lets requireWithinOrder allow others in their
  // place. A cell with 2 outside and 1 spoilt ends with 0 and 3.
  jobWorks.update(shop, id, {
    status: 'CLOSED',
    closedOn: source.date,
    closeNote: request.note,
    pairs: job.pairs.map((cell) => ({ ...cell, outside: 0, spoilt: spoilt(cell, cell.outside) })),
    lostPairs: lost,
    shortage,
    deducted,
  });
  // An order can be finished while a job with nothing outside is still open, so closing that job
  // may come later. For an order still in work this does nothing.
  correctCost(shop, job.orderId);
  audit(shop, 'JOB_WORK_CLOSE', { number: job.number, lost, recovered: deducted }, { entityId: id });
}

export function cancelJob(shop: ShopContext, id: string, reason: string): void {
  const job = openJob(shop, id);
  // A receipt has already posted charges and may have moved a stage, and nothing below undoes
  // either.
  if (job.status === 'PARTLY_RECEIVED') throw refusal('JOB_HAS_RECEIPTS');
  // Its material is part of a finished order's cost, so such a challan can only be closed.
  if (job.orderId) openOrder(shop, job.orderId);
  // Only what is still outside goes back, with no date given and therefore as of today.
  const sent = jobMaterials(shop, job).map(({ materialId, outsideMilli }) => ({ materialId, qtyMilli: outsideMilli }));
  takeMaterialBack(shop, sourceOf(shop, job, { note: reason }), sent);
  // The cells keep their qty as a record of what was sent; it no longer counts against the order
  // once the job is cancelled.
  const pairs = job.pairs.map((cell) => ({ ...cell, outside: 0 }));
  jobWorks.update(shop, id, { status: 'CANCELLED', cancelReason: reason, pairs });
  audit(shop, 'JOB_WORK_CANCEL', { number: job.number, reason }, { entityId: id });
}
