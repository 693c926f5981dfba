/*
 * Connects the incentive URLs to the functions that do the work, and states for each the right and
 * the request shape that it needs. Reading the statement and the leaderboard is open to all staff,
 * with narrower limits applied further in. Rules, targets and the list of payouts need rights over
 * staff.
 */
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import {
  incentiveMonthQuery,
  incentivePayoutRequest,
  incentivePayoutsQuery,
  incentiveStatementQuery,
  saveIncentiveRuleRequest,
  saveIncentiveTargetRequest,
  type IncentiveBoard,
} from '@mirvo/domain/api/incentives.ts';
import { requireRight } from '#core/rights.ts';
import { del, get, post } from '#core/route.ts';
import { cancelIncentivePayout, payIncentive } from './payouts.ts';
import { incentivePayouts, incentiveRules, incentiveTargets } from './records.ts';
import { incentiveStatement, leaderboard } from './statement.ts';
import { removeIncentiveRule, removeIncentiveTarget, saveIncentiveRule, saveIncentiveTarget } from './terms.ts';

get('/incentives/statement', { right: 'anyStaff', query: incentiveStatementQuery }, ({ shop, query }) => {
  // Without a `staffId` the statement is that of the person who asks. Another person's needs the
  // right to view staff, or the request fails with 403.
  const { staffId = shop.staff.id, month } = query;
  if (staffId !== shop.staff.id) requireRight(shop, ['staff', 'view']);
  return incentiveStatement(shop, staffId, month);
});

// Everyone may ask, because `leaderboard` itself leaves the money out of other people's rows for
// those without the staff right.
get(
  '/incentives/leaderboard',
  { right: 'anyStaff', query: incentiveMonthQuery },
  ({ shop, query }): IncentiveBoard => ({ rows: leaderboard(shop, query.month) }),
);

get('/incentives/rules', { right: ['staff', 'view'] }, ({ shop }) =>
  incentiveRules.list(shop, { orderBy: ['-active', 'stackable', '-priority'] }),
);

// Creates and edits alike: a body with an id changes that rule, and one without makes a new rule.
// Targets work the same way.
post(
  '/incentives/rules',
  { right: ['staff', 'edit'], body: saveIncentiveRuleRequest, once: 'contents' },
  ({ shop, body }) => saveIncentiveRule(shop, body),
);

del('/incentives/rules/:id', { right: ['staff', 'delete'] }, ({ shop, params }) =>
  removeIncentiveRule(shop, params.id),
);

get('/incentives/targets', { right: ['staff', 'view'], query: incentiveMonthQuery }, ({ shop, query }) =>
  incentiveTargets.list(shop, { where: query }),
);

post(
  '/incentives/targets',
  { right: ['staff', 'edit'], body: saveIncentiveTargetRequest, once: 'contents' },
  ({ shop, body }) => saveIncentiveTarget(shop, body),
);

del('/incentives/targets/:id', { right: ['staff', 'delete'] }, ({ shop, params }) =>
  removeIncentiveTarget(shop, params.id),
);

get('/incentives/payouts', { right: ['staff', 'view'], query: incentivePayoutsQuery }, ({ shop, query }) =>
  incentivePayouts.list(shop, { where: query, orderBy: '-date', newestFirst: true }),
);

// The id comes with the request, so one that is sent again can be known as the same payout and is
// not booked twice.
post('/incentives/payouts', { right: ['staff', 'edit'], body: incentivePayoutRequest, once: true }, ({ shop, body }) =>
  payIncentive(shop, body),
);

post('/incentives/payouts/:id/cancel', { right: ['staff', 'edit'], body: reasonRequest }, ({ shop, params, body }) =>
  cancelIncentivePayout(shop, params.id, body.reason),
);
