/*
 * Connects the web addresses for family members, size reminders and lost sales to the functions
 * that do the work. The calls run when the module is loaded, and the two bare imports are there
 * for that effect, as they bring in the school and special order routes. Each handler passes on
 * the shop with the checked parameters and holds no rules of its own, while the right needed is
 * declared beside the path.
 */
import {
  familyMemberRequest,
  familyQuery,
  kidsDueQuery,
  newFamilyMemberRequest,
  type KidsDueList,
} from '@mirvo/domain/api/family.ts';
import { lostSaleListQuery } from '@mirvo/domain/api/lostSales.ts';
import { viewOfAny } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import {
  addFamilyMember,
  deleteFamilyMember,
  editFamilyMember,
  kidsDue,
  listFamily,
  markKidReminded,
} from './family.ts';
import { listLostSales, lostSaleSummary, settleLostSale, sizesBack } from './lostSales.ts';
import './schoolRoutes.ts';
import './specialOrderRoutes.ts';

const EDITS_CUSTOMERS = ['customers', 'edit'] as const;

// Staff of several areas may look up a family, whereas the changes below ask for a right on
// customers.
get(
  '/crm/family',
  { right: viewOfAny('customers', 'billing', 'estimates', 'returns', 'udhaar'), query: familyQuery },
  ({ shop, query }) => listFamily(shop, query.customerId),
);
post(
  '/crm/family',
  { right: ['customers', 'create'], body: newFamilyMemberRequest, once: 'contents' },
  ({ shop, body }) => addFamilyMember(shop, body.customerId, body),
);
put('/crm/family/:id', { right: EDITS_CUSTOMERS, body: familyMemberRequest }, ({ shop, params, body }) =>
  editFamilyMember(shop, params.id, body),
);
del('/crm/family/:id', { right: EDITS_CUSTOMERS }, ({ shop, params }) => deleteFamilyMember(shop, params.id));

// The reminder period goes along with the rows, so that the reader knows by which measure they are
// due. `query.all` also brings in children reminded recently.
get('/crm/kids-due', { right: ['customers', 'view'], query: kidsDueQuery }, ({ shop, query }): KidsDueList => ({
  rows: kidsDue(shop, query.all),
  reminderMonths: shop.settings.kidsReminderMonths,
}));
post('/crm/kids-due/:memberId/reminded', { right: EDITS_CUSTOMERS }, ({ shop, params }) =>
  markKidReminded(shop, params.memberId),
);

const SEES_SALES = ['billing', 'view'] as const;
const SELLS = ['billing', 'create'] as const;

get('/lost-sales', { right: SEES_SALES, query: lostSaleListQuery }, ({ shop, query }) => listLostSales(shop, query));
get('/lost-sales/summary', { right: SEES_SALES, query: lostSaleListQuery }, ({ shop, query }) =>
  lostSaleSummary(shop, query),
);
get('/lost-sales/size-back', { right: SEES_SALES }, ({ shop }) => sizesBack(shop));
// Informing and closing share one function and differ in the target status.
post('/lost-sales/:id/informed', { right: SELLS }, ({ shop, params }) => settleLostSale(shop, params.id, 'INFORMED'));
post('/lost-sales/:id/close', { right: SELLS }, ({ shop, params }) => settleLostSale(shop, params.id, 'CLOSED'));
