/*
 * Puts the claim operations on HTTP: a handler receives the shop context with its query, params or
 * body, and hands them to the customer side, the supplier side or the views. Changes answer with a
 * freshly built view of the claim or batch, except that taking a claim returns only its id and
 * number. Loading the module also hooks claims into bill cancellation and adds them to the search.
 */
import {
  acceptClaimRequest,
  claimInvoiceQuery,
  claimListQuery,
  claimWarrantyQuery,
  newClaimRequest,
  rejectClaimRequest,
  resolveClaimRequest,
  sendClaimRequest,
  sendClaimsRequest,
  supplierPendingQuery,
  type ClaimBatch,
} from '@mirvo/domain/api/claims.ts';
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import { pick } from '#core/answers.ts';
import { requireRight, type Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { afterInvoiceCancelled } from '#sales/cancelInvoice.ts';
import { allowForClaims } from './cancelledBill.ts';
import { claimBatchView, claimInvoice, claimView, listClaims, pendingWithSuppliers } from './claimViews.ts';
import { cancelClaim, resolveClaim } from './customerSide.ts';
import { claimBatches, claims } from './records.ts';
import { acceptClaim, refuseClaim, sendClaims } from './supplierSide.ts';
import { takeClaim } from './takeClaim.ts';
import { coverWithoutBill, warrantyToday } from './warranty.ts';

/** What a supplier owes or pays for a pair gives its cost away. */
const guarded = (right: Right) => ({ right, hide: { cost: ['value', 'supplierCreditAmount'] } });
const views = guarded(['claims', 'view']);
const creates = guarded(['claims', 'create']);
const edits = guarded(['claims', 'edit']);
/**
 * Either right opens the route, which is wider than settling needs; the handler narrows it again
 * once it can read the decision.
 */
const resolves = guarded({ any: [creates.right, ['repair', 'create']] });

get('/claims', { ...views, query: claimListQuery }, ({ shop, query }) => listClaims(shop, query));
get('/claims/:id', views, ({ shop, params }) => claimView(shop, claims.get(shop, params.id)));
get('/claims/invoice', { ...creates, query: claimInvoiceQuery }, ({ shop, query }) => claimInvoice(shop, query.q));
// Parameters left out become null. These are the same two steps by which takeClaim judges a pair
// without a bill, so the desk sees beforehand what the claim will record.
get('/claims/warranty', { ...creates, query: claimWarrantyQuery }, ({ shop, query }) =>
  warrantyToday(shop, coverWithoutBill(shop, query.variantId ?? null, query.billDate ?? null)),
);

post('/claims', { ...creates, body: newClaimRequest, once: true }, ({ shop, body }) => ({
  claim: pick(takeClaim(shop, body), ['id', 'number']),
}));
post('/claims/:id/resolve', { ...resolves, body: resolveClaimRequest }, ({ shop, params, body }) => {
  // Whoever may open a repair job for a claim may settle the claim with that job, and in no other way.
  if (body.resolution !== 'REPAIR' || !body.repairJobId) requireRight(shop, creates.right);
  // For a named job the settlement compares the job's own claimId with this claim and refuses a
  // mismatch, so the repair right alone cannot close a claim with another claim's job.
  return claimView(shop, resolveClaim(shop, params.id, body));
});
post('/claims/:id/cancel', { ...edits, body: reasonRequest }, ({ shop, params, body }) =>
  claimView(shop, cancelClaim(shop, params.id, body.reason)),
);

get('/claims/supplier-pending', { ...views, query: supplierPendingQuery }, ({ shop, query }) =>
  pendingWithSuppliers(shop, query.supplierId),
);
// Gives the newest 100 batches, cut down to the picked fields; value, courier and the rest stay
// out of this list.
get('/claims/batches', views, ({ shop }) =>
  claimBatches
    .list(shop, { newestFirst: true, limit: 100 })
    .map((batch): ClaimBatch => pick(batch, ['id', 'number', 'date', 'supplierName', 'pairs'])),
);
get('/claims/batches/:id', views, ({ shop, params }) => claimBatchView(shop, params.id));
post('/claims/supplier/send', { ...edits, body: sendClaimsRequest }, ({ shop, body }) =>
  claimBatchView(shop, sendClaims(shop, body).id),
);
// The path's id is spread in last and so decides which claim goes. A single claim still gets a
// batch and a batch number of its own, as in a joint sending.
post('/claims/:id/supplier/send', { ...edits, body: sendClaimRequest }, ({ shop, params, body }) =>
  claimBatchView(shop, sendClaims(shop, { ...body, claimIds: [params.id] }).id),
);
post('/claims/:id/supplier/accept', { ...edits, body: acceptClaimRequest }, ({ shop, params, body }) =>
  claimView(shop, acceptClaim(shop, params.id, body)),
);
post('/claims/:id/supplier/reject', { ...edits, body: rejectClaimRequest }, ({ shop, params, body }) =>
  claimView(shop, refuseClaim(shop, params.id, body)),
);

afterInvoiceCancelled.push(allowForClaims);

searchSource({
  type: 'CLAIM',
  right: views.right,
  // Runs the same listing as the claims page. A claim without a customer name shows just the
  // article, with no stray separator, and the match is measured against the claim number alone.
  find: (shop, q, pageSize) =>
    listClaims(shop, { q, pageSize }).rows.map(({ id, number, customerStatus, customerName, articleName }) => ({
      id,
      title: number,
      subtitle: [customerName, articleName].filter(Boolean).join(' · '),
      status: customerStatus,
      match: matchOf(q, number),
    })),
});
