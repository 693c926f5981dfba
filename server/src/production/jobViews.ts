/*
 * Builds the read-only views of jobs given out to workers: rows for lists, one job in full, and
 * what each worker holds. What is outside, and whether a job is overdue, is worked out on reading,
 * pairs from the job's cells and material from the store's movements. All the views share these
 * helpers, so a job shows the same figures in each.
 */
import type { JobMaterial, JobWorkRow, JobWorkView, WorkerHolding } from '@mirvo/domain/api/production/jobWork.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { isOpenJob, OPEN_JOB_STATUSES } from '@mirvo/domain/production.ts';
import { pick } from '#core/answers.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { jobReceipts, jobWorks, materials, type StoredJob } from './records.ts';
import { materialsOut } from './store.ts';
import { receiptRow } from './views.ts';

/**
 * Takes its type from listJobs and not from the stored job, because overdue and pairsOutside exist
 * only there.
 */
const jobRow = (job: ReturnType<typeof listJobs>[number]): JobWorkRow =>
  pick(job, [
    'id',
    'number',
    'date',
    'status',
    'workerName',
    'articleNo',
    'process',
    'expectedDate',
    'overdue',
    'sentPairs',
    'receivedPairs',
    'pairsOutside',
  ]);

export const pairsOutside = (job: StoredJob) => sumOf(job.pairs, (cell) => cell.outside);

/** The latest first. */
export function listJobs(shop: ShopContext, where: Where<StoredJob>, limit?: number) {
  return jobWorks.list(shop, { where, newestFirst: true, limit }).map((job) => {
    // A job that sent no pairs, only material, is awaited for as long as it is open. One with
    // pairs stops being awaited once none are outside, even if nobody has closed it.
    const awaited = isOpenJob(job) && (job.sentPairs === 0 || pairsOutside(job) > 0);
    // A job expected today is not overdue yet.
    const overdue = awaited && job.expectedDate !== null && job.expectedDate < shop.today;
    return { ...job, overdue, pairsOutside: pairsOutside(job) };
  });
}

export const jobRows = (...query: Parameters<typeof listJobs>): JobWorkRow[] => listJobs(...query).map(jobRow);

/** What did not come back by the close went into the pairs or was lost: nothing stays outside. */
export function jobMaterials(shop: ShopContext, job: Pick<StoredJob, 'id' | 'status'>): Required<JobMaterial>[] {
  // Issued and returned amounts stay visible after the close; only the two outside figures drop to
  // 0.
  const open = isOpenJob(job);
  return [...materialsOut(shop, { refId: job.id })].map(
    ([materialId, { issuedMilli, returnedMilli, outMilli, value }]) => {
      const { name, unit } = materials.get(shop, materialId);
      return {
        materialId,
        name,
        unit,
        issuedMilli,
        returnedMilli,
        outsideMilli: open ? outMilli : 0,
        outsideValue: open ? value : 0,
      };
    },
  );
}

export function jobView(shop: ShopContext, id: string): JobWorkView {
  const job = jobWorks.get(shop, id);
  return {
    job: { ...job, materials: jobMaterials(shop, job) },
    pairsOutside: pairsOutside(job),
    balance: supplierBalance(shop, job.workerId),
    receipts: jobReceipts.list(shop, { where: { jobId: id }, orderBy: 'date' }).map(receiptRow),
  };
}

export function holdingsByWorker(shop: ShopContext): WorkerHolding[] {
  // Starts from open jobs, so a worker without one is missing here even if the account has a
  // balance.
  const open = listJobs(shop, { status: { in: OPEN_JOB_STATUSES } });
  return [...Map.groupBy(open, (job) => job.workerId)].map(([id, jobs]) => {
    // One entry for each material of each job, so the same material may occur several times. The
    // value below is summed over these.
    const held = jobs.flatMap((job) => jobMaterials(shop, job)).filter((material) => material.outsideMilli > 0);
    const byMaterial = new Map<string, WorkerHolding['materials'][number]>();
    // Merges them by material: 500 on one job and 300 on another show as 800.
    for (const { materialId, name, unit, outsideMilli } of held) {
      byMaterial.set(materialId, {
        name,
        unit,
        outsideMilli: outsideMilli + (byMaterial.get(materialId)?.outsideMilli ?? 0),
      });
    }
    return {
      worker: { id, name: suppliers.get(shop, id).name },
      pairsOutside: sumOf(jobs, (job) => job.pairsOutside),
      materialValue: sumOf(held, (material) => material.outsideValue),
      balance: supplierBalance(shop, id),
      materials: [...byMaterial.values()],
      jobs: jobs.map(jobRow),
    };
  });
}
