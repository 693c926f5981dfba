/*
 * Maps the requests on stock counts to the functions that carry them out and settles which right
 * each one asks for. Looking, scanning, typing and matching need only the right to view stock,
 * starting needs the right to create, and finishing or cancelling needs the right to edit. The
 * handlers hold no rules of their own, except that the review chooses between a stored result and
 * a fresh calculation.
 */
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import {
  auditGridRequest,
  stockAuditListQuery,
  auditReviewQuery,
  auditScansRequest,
  finishAuditRequest,
  resolveScanRequest,
  startAuditRequest,
} from '@mirvo/domain/api/stockAudits.ts';
import { del, get, post } from '#core/route.ts';
import { cancelAudit, finishAudit, startAudit } from './lifecycle.ts';
import { auditDetail, listAudits } from './progress.ts';
import { auditResults, openAudit, reviewView } from './records.ts';
import { reviewAudit } from './review.ts';
import { recordScans, removeScan, resolveScan, typeCounts } from './scans.ts';

/**
 * These names match the money fields in a review's totals, rows and cells, so a new money field
 * has to be added here too.
 */
const hide = { cost: ['shortValue', 'excessValue', 'value'] };
/** Whoever may see the stock may help to count it. */
const counts = { right: ['stock', 'view'], hide } as const;
const decides = { right: ['stock', 'edit'], hide } as const;

get('/stock-audits', { ...counts, query: stockAuditListQuery }, ({ shop, query }) => listAudits(shop, query.limit));
post('/stock-audits', { right: ['stock', 'create'], body: startAuditRequest, once: true }, ({ shop, body }) =>
  startAudit(shop, body),
);
get('/stock-audits/:id', counts, ({ shop, params }) => auditDetail(shop, params.id));

post('/stock-audits/:id/scans', { ...counts, body: auditScansRequest }, ({ shop, params, body }) =>
  recordScans(shop, params.id, body.scans),
);
del('/stock-audits/:id/scans/:scanId', counts, ({ shop, params }) => removeScan(shop, params.id, params.scanId));
post('/stock-audits/:id/grid', { ...counts, body: auditGridRequest }, ({ shop, params, body }) =>
  typeCounts(shop, params.id, body),
);
post('/stock-audits/:id/unknown/:scanId/resolve', { ...counts, body: resolveScanRequest }, ({ shop, params, body }) =>
  resolveScan(shop, params.id, params.scanId, body),
);

// Once a result is stored it is the answer, and `missing` and `articleId` have no effect. Without
// one the count must be open, or the request is refused.
get('/stock-audits/:id/review', { ...counts, query: auditReviewQuery }, ({ shop, params, query }) =>
  reviewView(
    auditResults.find(shop, params.id) ?? reviewAudit(shop, openAudit(shop, params.id), query.missing, query.articleId),
  ),
);
post('/stock-audits/:id/finish', { ...decides, body: finishAuditRequest }, ({ shop, params, body }) =>
  finishAudit(shop, params.id, body.missing),
);
post('/stock-audits/:id/cancel', { ...decides, body: reasonRequest }, ({ shop, params, body }) =>
  cancelAudit(shop, params.id, body.reason),
);
