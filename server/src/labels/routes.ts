/*
 * Connects the label addresses to the job functions, with the right and the request shape that
 * each needs. Making a job or its commands needs only the right to view labels; booking a print
 * needs create.
 */
import { labelHistoryQuery, labelJob, printedJobRequest, tsplRequest } from '@mirvo/domain/api/labels.ts';
import { get, post } from '#core/route.ts';
import { labelCommands, makeLabelJob, printedJobs, recordPrintedJob } from './jobs.ts';

const right = ['labels', 'view'] as const;

post('/labels/job', { right, body: labelJob }, ({ shop, body }) => makeLabelJob(shop, body));
post('/labels/tspl', { right, body: tsplRequest }, ({ shop, body }) => ({ tspl: labelCommands(shop, body) }));
// With once, a repeated report does not mark pairs twice.
post('/labels/printed', { right: ['labels', 'create'], body: printedJobRequest, once: true }, ({ shop, body }) =>
  recordPrintedJob(shop, body),
);
get('/labels/history', { right, query: labelHistoryQuery }, ({ shop, query }) => ({
  rows: printedJobs.list(shop, { newestFirst: true, limit: query.limit }),
}));
