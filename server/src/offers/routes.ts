/*
 * Connects the HTTP paths for offers, coupons, loyalty and vouchers to the functions that do the
 * work. The calls run when the module is imported, and each gives the right required, the schemas
 * for its input and a handler that passes the shop and the request's values on. The rules of the
 * business stay in the functions called, not here.
 */
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import {
  adjustPointsRequest,
  issueVoucherRequest,
  saveCouponRequest,
  saveOfferRequest,
  voucherListQuery,
} from '@mirvo/domain/api/offers.ts';
import { viewOfAny } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import { deleteCoupon, listCoupons, saveCoupon } from './coupons.ts';
import { adjustPoints, loyaltyAccount } from './loyalty.ts';
import { deleteOffer, listOffers, runningOffers, saveOffer } from './offers.ts';
import { cancelVoucher, issueVoucher, listVouchers, voucherView } from './vouchers.ts';

get('/offers', { right: ['offers', 'view'] }, ({ shop }) => listOffers(shop));
// A device keeps its offline copy fresh for whoever bills on it next, no matter who is signed in now.
get('/offers/running', { right: 'anyStaff' }, ({ shop }) => runningOffers(shop));
// Adding and changing share `saveOffer`, and the missing id is what makes this one add. Coupons
// work the same way.
post('/offers', { right: ['offers', 'create'], body: saveOfferRequest, once: 'contents' }, ({ shop, body }) =>
  saveOffer(shop, body),
);
put('/offers/:id', { right: ['offers', 'edit'], body: saveOfferRequest }, ({ shop, params, body }) =>
  saveOffer(shop, body, params.id),
);
// Refused while any coupon still points to the offer, so those coupons have to go first.
del('/offers/:id', { right: ['offers', 'delete'] }, ({ shop, params }) => deleteOffer(shop, params.id));

get('/coupons', { right: ['offers', 'view'] }, ({ shop }) => listCoupons(shop));
post('/coupons', { right: ['offers', 'create'], body: saveCouponRequest, once: 'contents' }, ({ shop, body }) =>
  saveCoupon(shop, body),
);
put('/coupons/:id', { right: ['offers', 'edit'], body: saveCouponRequest }, ({ shop, params, body }) =>
  saveCoupon(shop, body, params.id),
);
del('/coupons/:id', { right: ['offers', 'delete'] }, ({ shop, params }) => deleteCoupon(shop, params.id));

get('/loyalty/:customerId', { right: viewOfAny('offers', 'customers') }, ({ shop, params }) =>
  loyaltyAccount(shop, params.customerId),
);
// Every handled request adds a further entry, so the same one handled twice would move the points
// twice.
post(
  '/loyalty/:customerId/adjust',
  { right: 'owner', body: adjustPointsRequest, once: true },
  ({ shop, params, body }) => adjustPoints(shop, params.customerId, body),
);

get('/vouchers', { right: ['offers', 'view'], query: voucherListQuery }, ({ shop, query }) =>
  listVouchers(shop, query),
);
// `:id` may also be the voucher's code, which `voucherView` tries first.
get('/vouchers/:id', { right: viewOfAny('offers', 'billing', 'returns') }, ({ shop, params }) =>
  voucherView(shop, params.id),
);
post('/vouchers', { right: ['billing', 'create'], body: issueVoucherRequest, once: true }, ({ shop, body }) =>
  issueVoucher(shop, body),
);
// A repeat does no harm to the balance, since the second one meets `ALREADY_CANCELLED`.
post('/vouchers/:id/cancel', { right: ['billing', 'edit'], body: reasonRequest }, ({ shop, params, body }) =>
  cancelVoucher(shop, params.id, body.reason),
);
