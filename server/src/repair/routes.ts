/*
 * Connects the repair routes to the job steps and views, and adds repair jobs to the shop's
 * search. A step returns the job as stored after the change, and the route builds its answer from
 * that copy, so the screen need not load it again. Rights are split between looking, taking in
 * pairs or money, and working on a job. Giving money back is checked further in bookJobMoney.
 */
import {
  assignRepairRequest,
  cancelRepairRequest,
  deliverRepairRequest,
  editRepairRequest,
  findRepairQuery,
  newRepairRequest,
  repairAdvanceRequest,
  repairListQuery,
} from '@mirvo/domain/api/repair.ts';
import { viewOfAny, type Right } from '#core/rights.ts';
import { get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import {
  advanceJob,
  assignJob,
  cancelJob,
  deliverJob,
  editJobWork,
  noteCustomerTold,
  takeJobAdvance,
} from './jobSteps.ts';
import { findJobs, jobView, listJobs, readyMessage, repairSummary, repairTicket } from './jobViews.ts';
import { repairJobs } from './records.ts';
import { takeRepairJob } from './takeJob.ts';

const views: Right = ['repair', 'view'];
const creates: Right = ['repair', 'create'];
const edits: Right = ['repair', 'edit'];

get('/repair', { right: views, query: repairListQuery }, ({ shop, query }) => listJobs(shop, query));
// The view right for claims is enough here, while the lists need the one for repairs.
get('/repair/summary', { right: viewOfAny('repair', 'claims') }, ({ shop }) => repairSummary(shop));
get('/repair/find', { right: views, query: findRepairQuery }, ({ shop, query }) => findJobs(shop, query.q));
get('/repair/:id', { right: views }, ({ shop, params }) => jobView(shop, repairJobs.get(shop, params.id)));
get('/repair/:id/ticket', { right: views }, ({ shop, params }) => repairTicket(repairJobs.get(shop, params.id)));

// Only a new job needs the repair line: pairs that are in the shop must be finished even with it switched off.
post('/repair', { right: creates, line: 'repair', body: newRepairRequest, once: true }, ({ shop, body }) => ({
  job: { id: takeRepairJob(shop, body).id },
}));
// The rows sent replace the whole list of work, and the total follows from them.
put('/repair/:id', { right: edits, body: editRepairRequest }, ({ shop, params, body }) =>
  jobView(shop, editJobWork(shop, params.id, body.services)),
);
post('/repair/:id/assign', { right: edits, body: assignRepairRequest }, ({ shop, params, body }) =>
  jobView(shop, assignJob(shop, params.id, body)),
);
// `once` keeps a repeated request from booking the advance twice. Delivery and cancelling do
// without it, because a repeat finds the job closed and is refused.
post('/repair/:id/advances', { right: creates, body: repairAdvanceRequest, once: true }, ({ shop, params, body }) =>
  jobView(shop, takeJobAdvance(shop, params.id, body)),
);
post('/repair/:id/start', { right: edits }, ({ shop, params }) =>
  jobView(shop, advanceJob(shop, params.id, 'IN_WORK')),
);
// Hands over the message for the customer, but does not mark them as told; that is left to the
// notify route.
post('/repair/:id/ready', { right: edits }, ({ shop, params }) => {
  const job = advanceJob(shop, params.id, 'READY');
  return { ...jobView(shop, job), messageParams: readyMessage(shop, job) };
});
// The message is returned even if the customer cannot be reached, in which case the job is not
// marked.
post('/repair/:id/notify', { right: edits }, ({ shop, params }) => ({
  messageParams: readyMessage(shop, noteCustomerTold(shop, params.id)),
}));
post('/repair/:id/deliver', { right: edits, body: deliverRepairRequest }, ({ shop, params, body }) =>
  jobView(shop, deliverJob(shop, params.id, body)),
);
post('/repair/:id/cancel', { right: edits, body: cancelRepairRequest }, ({ shop, params, body }) =>
  jobView(shop, cancelJob(shop, params.id, body)),
);

searchSource({
  type: 'REPAIR',
  right: views,
  // No status is given, so closed jobs are found too. A job without a brand shows just the
  // customer's name, with no dot after it.
  find: (shop, q, pageSize) =>
    listJobs(shop, { q, pageSize }).rows.map(({ id, number, status, customerName, brand }) => ({
      id,
      title: number,
      subtitle: [customerName, brand].filter(Boolean).join(' · '),
      status,
      match: matchOf(q, number),
    })),
});
