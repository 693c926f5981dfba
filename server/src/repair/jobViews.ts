/*
 * Turns stored repair jobs into what the screens, the ticket and the customer's message show, and
 * changes no record. Balance and lateness are worked out at each read, from today's date and the
 * shop's settings. The watch lists and the summary counts share the filters of watchLists, which
 * must draw the same limits as the flags that jobOf puts on a row.
 */
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type {
  FoundRepairJob,
  RepairJob,
  RepairJobList,
  RepairJobView,
  repairListQuery,
  RepairSummary,
} from '@mirvo/domain/api/repair.ts';
import type { RepairTicket } from '@mirvo/domain/api/repairTicket.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { isRepairOpen, type RepairStatus } from '@mirvo/domain/repair.ts';
import type { z } from 'zod';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { REPAIR_SAC, repairJobs, type StoredRepairJob } from './records.ts';

const REPAIR_SEARCH_FIELDS = ['number', 'customerName', 'customerPhone'] as const;
/**
 * READY is left out, so a finished pair is never overdue; it can only become unclaimed.
 */
const UNFINISHED: RepairStatus[] = ['RECEIVED', 'IN_WORK'];

/**
 * Negative when the shop owes the customer: ₹300 of work with ₹500 advanced gives −₹200. A closed
 * job counts as settled, because `advanceTotal` does not include what was paid at delivery.
 */
export const balanceOf = ({ status, total, advanceTotal }: StoredRepairJob): number =>
  isRepairOpen(status) ? total - advanceTotal : 0;

function jobOf(shop: ShopContext, stored: StoredRepairJob): RepairJob {
  // Taken out so that they do not reach the list rows; `readyDate` is shown as `readyDays`
  // instead.
  const { payments, events, customerId, readyDate, ...job } = stored;
  const readyDays = job.status === 'READY' && readyDate ? daysBetween(readyDate, shop.today) : null;
  // Dates are year-first text, so `<` compares them by time. A job promised for today is not
  // overdue yet.
  return {
    ...job,
    balance: balanceOf(stored),
    overdue: UNFINISHED.includes(job.status) && job.promisedDate !== null && job.promisedDate < shop.today,
    unclaimed: readyDays !== null && readyDays > shop.settings.repairUnclaimedDays,
    readyDays,
  };
}

export function jobView(shop: ShopContext, job: StoredRepairJob): RepairJobView {
  // Reduces each payment to mode and amount, so other stored details are not sent out.
  const payments = job.payments.map((payment) => ({
    ...payment,
    payments: payment.payments.map(({ mode, amount }) => ({ mode, amount })),
  }));
  const { mobile, altPhone } = customers.get(shop, job.customerId);
  // The customer's present number comes before the one noted at the counter. Lists and tickets
  // show the noted one.
  const customerPhone = mobile ?? altPhone ?? job.customerPhone;
  return { job: { ...jobOf(shop, job), customerPhone }, payments, events: job.events };
}

/**
 * With a limit of 30 days, on 2 July the bound is 2 June. A pair ready on 1 June lies below it,
 * just as its 31 `readyDays` exceed 30 in jobOf.
 */
function watchLists({ today, settings }: ShopContext) {
  return {
    overdue: { status: { in: UNFINISHED }, promisedDate: { below: today } },
    dueToday: { status: { in: UNFINISHED }, promisedDate: today },
    unclaimed: { status: 'READY', readyDate: { below: addDays(today, -settings.repairUnclaimedDays) } },
  } satisfies Record<string, Where<StoredRepairJob>>;
}

export function listJobs(shop: ShopContext, query: z.output<typeof repairListQuery>): RepairJobList {
  const { q, status, list, customerId, pageSize } = query;
  // The watch list is spread last, so its status replaces the one asked for.
  const jobs = repairJobs.list(shop, {
    where: { status, customerId, ...(list && watchLists(shop)[list]) },
    search: { text: q ?? undefined, in: REPAIR_SEARCH_FIELDS },
    orderBy: '-date',
    newestFirst: true,
    limit: pageSize,
  });
  return { rows: jobs.map((job) => jobOf(shop, job)) };
}

/** The job of a ticket's barcode, else those that the text is part of. */
export function findJobs(shop: ShopContext, q: string): FoundRepairJob[] {
  // A full number wins over the search, so a scan opens one job even if other jobs contain the
  // same text.
  const exact = repairJobs.first(shop, { where: { number: q.toUpperCase() } });
  const found = exact ? [exact] : listJobs(shop, { q, pageSize: 20 }).rows;
  return found.map(({ id }) => ({ id }));
}

export function repairSummary(shop: ShopContext): RepairSummary {
  const { lines, repairUnclaimedDays, repairServices } = shop.settings;
  const counts = { RECEIVED: 0, IN_WORK: 0, READY: 0, DELIVERED: 0, CANCELLED: 0 };
  // The zeros above remain for statuses that no job has.
  for (const { status, count } of repairJobs.sumBy(shop, 'total', ['status'])) counts[status] = count;
  const { overdue, unclaimed, dueToday } = watchLists(shop);
  return {
    lineOn: lines.repair,
    counts,
    overdue: repairJobs.count(shop, { where: overdue }),
    unclaimed: repairJobs.count(shop, { where: unclaimed }),
    dueToday: repairJobs.count(shop, { where: dueToday }),
    unclaimedDays: repairUnclaimedDays,
    services: repairServices,
  };
}

/**
 * For a delivered job of ₹300 the balance is 0, so the advance prints as ₹300 even if only ₹100
 * was paid beforehand. While it was open, the same job printed ₹100 and a balance of ₹200.
 */
export function repairTicket(job: StoredRepairJob): RepairTicket {
  const { number, date, promisedDate, brand, colour, size, conditionNotes, claimNo, assignedName, services } = job;
  const { underWarranty, total, taxMode, gstRateBp, notes } = job;
  return {
    number,
    barcode: number,
    date,
    promisedDate,
    customer: { name: job.customerName, phone: job.customerPhone },
    pair: { pairType: job.pairType, brand, colour, size, conditionNotes },
    claimNo,
    assignedName,
    services,
    underWarranty,
    estimateTotal: job.estimateTotal ?? total,
    total,
    // With what was paid at the delivery, or the ticket would not add up.
    advance: total - balanceOf(job),
    balance: balanceOf(job),
    taxMode,
    gstRateBp,
    sac: REPAIR_SAC,
    notes,
  };
}

export function readyMessage(shop: ShopContext, job: StoredRepairJob): MessageSendRequest {
  // Nothing owed, or money due back to the customer, becomes empty text, so the message never
  // shows a zero or a minus amount.
  const owed = (amount: number) => (amount > 0 ? formatRupees(amount) : '');
  return {
    template: 'REPAIR_READY',
    customerId: job.customerId,
    refType: 'repair',
    refId: job.id,
    params: {
      name: job.customerName,
      shop: shop.profile.name,
      number: job.number,
      amount: owed(job.total),
      balance: owed(balanceOf(job)),
    },
  };
}
