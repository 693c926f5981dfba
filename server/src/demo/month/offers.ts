/*
 * Sets up three offers, a coupon and a gift voucher, and lets one customer use the coupon. Each is
 * saved on the day it starts, so its dates are counted from the diary's day and not from now. The
 * coupon is saved well before the sale that names its code.
 */
import { randomUUID } from 'node:crypto';
import { issueVoucherRequest, saveCouponRequest, saveOfferRequest } from '@mirvo/domain/api/offers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { saveCoupon } from '#offers/coupons.ts';
import { saveOffer } from '#offers/offers.ts';
import { issueVoucher } from '#offers/vouchers.ts';
import { plentiful } from '../articles.ts';
import { sell } from '../bills.ts';
import { MONTH } from '../diary.ts';
import { paidBy } from '../people.ts';
import type { Sample } from '../sample.ts';

export function planOffers({ on, article, customers, pick }: Sample): void {
  const ofBrand = (no: string) => ({ type: 'BRAND', ids: [article(no).brandId] });
  // Each row holds the days ago that it starts, how many days it runs and its terms; `valueBp`
  // 1500 is 15%. The first offer ended 20 days ago, while the others run for another 28 and 32
  // days.
  const offers = [
    [MONTH, 10, { name: 'Leather week: 15% off', kind: 'PERCENT_OFF', valueBp: 1500, scope: ofBrand('DR-101') }],
    [12, 40, { name: 'Zipzora 10% off', kind: 'PERCENT_OFF', valueBp: 1000, scope: ofBrand('ZP-201') }],
    [8, 40, { name: 'Second pair 25% off', kind: 'SECOND_PAIR_PERCENT', valueBp: 2500, scope: ofBrand('NL-301') }],
  ] as const;
  for (const [daysAgo, days, terms] of offers)
    on(daysAgo, 10, (shop) =>
      saveOffer(shop, saveOfferRequest.parse({ ...terms, startDate: shop.today, endDate: addDays(shop.today, days) })),
    );

  const coupon = { code: 'WELCOME100', name: 'Leaflet coupon', amount: 100_00, minBillValue: 999_00 };
  on(20, 10, (shop) => saveCoupon(shop, saveCouponRequest.parse(coupon)));
  on(7, 18, (shop) => {
    // A single pair, so its price alone has to reach the coupon's minimum of 999 rupees.
    const lines = [{ variantId: plentiful(shop, article('DR-110')).variantId, qty: 1 }];
    sell(shop, { customerId: pick(customers).id, couponCode: coupon.code, lines }, 'UPI');
  });

  on(10, 17, (shop) => {
    const { name: customerName, phone: customerPhone } = pick(customers);
    // The payment equals the amount of the voucher: change both together.
    const voucher = { amount: 1000_00, payments: paidBy('UPI', 1000_00), validTill: addDays(shop.today, 180) };
    issueVoucher(shop, issueVoucherRequest.parse({ id: randomUUID(), customerName, customerPhone, ...voucher }));
  });
}
