/*
 * Gives the customers a history: udhaar and its repayment, wishes that the shop could not meet,
 * special orders, a school's bookings, children's sizes and a broadcast. `planCustomers` notes it
 * all through its helpers. What must follow from an earlier record, such as the arrival of an
 * order, is noted from inside the entry that makes it, because only there is the id known. Some
 * days lean on other plans, such as the deliveries and the offers.
 */
import { randomUUID } from 'node:crypto';
import { sendBroadcastRequest } from '@mirvo/domain/api/broadcasts.ts';
import { familyMemberRequest } from '@mirvo/domain/api/family.ts';
import { lostSaleRequest } from '@mirvo/domain/api/sales.ts';
import { bookingRequest, classBookingRequest, schoolRequest } from '@mirvo/domain/api/schools.ts';
import { newSpecialOrderRequest } from '@mirvo/domain/api/specialOrders.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { addFamilyMember } from '#crm/family.ts';
import { addSchoolShoe, bookClass, bookPupil, saveSchool } from '#crm/schools.ts';
import { createSpecialOrder, markArrived, markOrdered } from '#crm/specialOrders.ts';
import { postMoneyVoucher } from '#customers/money.ts';
import { sendBroadcast } from '#messaging/broadcasts.ts';
import { noteLostSale } from '#sales/lostSales.ts';
import { onShelf, plentiful } from '../articles.ts';
import { sell } from '../bills.ts';
import { daysAgoBetween, MONTH } from '../diary.ts';
import { made } from '../dice.ts';
import { paidBy, phoneNumber } from '../people.ts';
import type { Sample } from '../sample.ts';
import { TRUSTED } from './counter.ts';

/**
 * The place in this list is also the place of the parent in `customers`. Two of these days lie
 * long before the trading month, so the diary runs them ahead of the opening balances.
 */
const CHILDREN = [
  { name: 'Aarav', relation: 'SON', gender: 'BOYS', sizeUk: '11C', measuredDaysAgo: 230 },
  { name: 'Ishita', relation: 'DAUGHTER', gender: 'GIRLS', sizeUk: '2', measuredDaysAgo: 200 },
  { name: 'Zoya', relation: 'DAUGHTER', gender: 'GIRLS', sizeUk: '9C', measuredDaysAgo: 20 },
];

function planUdhaar({ on, article, customers }: Sample): void {
  // The first customer buys on udhaar and gets no receipt here, so that debt is left to grow old.
  // The other five pay.
  const [late, ...paying] = customers.slice(0, TRUSTED);
  on(MONTH - 2, 19, (shop) => {
    const lines = [{ variantId: plentiful(shop, article('DR-101')).variantId, qty: 1 }];
    sell(shop, { customerId: made(late).id, lines }, 'UDHAAR');
  });
  for (const [index, { id: customerId }] of paying.entries())
    on(1 + index * 3, 18, (shop) => {
      // A customer who owes 2,300 rupees pays 1,000, and one who owes 640 pays 640. The balance is
      // read on the day itself, as udhaar is given at random, and someone who owes nothing posts
      // no receipt.
      const amount = Math.min(1000_00, customerLedger.balances(shop, customerId).UDHAAR);
      if (amount > 0)
        postMoneyVoucher(shop, 'RECEIPT', { id: randomUUID(), customerId, payments: paidBy('CASH', amount) });
    });
}

function planWishes({ on, article, articles, customers, suppliers, pick }: Sample): void {
  // `NO_SIZE` is only the default: a reason in `wish` would replace it, since it is spread last.
  const miss = (shop: ShopContext, wish: object) =>
    noteLostSale(shop, lostSaleRequest.parse({ reason: 'NO_SIZE', ...wish }));
  // Every third day from 30 to 0, eleven wishes in all. Size 11 is listed twice, so about half of
  // them ask for it.
  for (const daysAgo of daysAgoBetween(MONTH, 0, 3))
    on(daysAgo, 15, (shop) =>
      miss(shop, { articleId: article(pick(['ZP-201', 'DR-102', 'RM-410'])).id, size: pick(['11', '11', '12', '5']) }),
    );

  // The sizes that are shortest on the evening before a delivery.
  on(4, 19, (shop) => {
    const pairs = articles.filter(({ articleNo }) => ['ZP-202', 'ZP-210'].includes(articleNo)).flatMap((a) => a.pairs);
    // Sorted by what is on the shelf, fewest first, so the two alerts wait for sizes that the
    // delivery of the next morning brings. `toSorted` makes a new list.
    for (const { variantId } of pairs.toSorted((a, b) => onShelf(shop, a) - onShelf(shop, b)).slice(0, 2)) {
      const { name: customerName, phone: customerPhone } = pick(customers);
      miss(shop, { variantId, wantsAlert: true, customerName, customerPhone });
    }
  });

  // An order is created and at once marked as ordered from the supplier. The id is returned for a
  // later step.
  const order = (shop: ShopContext, articleText: string, size: string, price: number) => {
    const terms = { supplierId: suppliers.leather, expectedDate: addDays(shop.today, 8) };
    const wish = { customerId: pick(customers).id, articleText, size, price, advance: paidBy('CASH', 500_00) };
    const { id } = createSpecialOrder(shop, newSpecialOrderRequest.parse({ id: randomUUID(), ...wish })).order;
    markOrdered(shop, id, terms);
    return id;
  };
  on(9, 12, (shop) => {
    const id = order(shop, 'Oxford lace-up, wide fit', '12', 2999_00);
    // Eight days after the order, which is just the expected date that `terms` gave it. The second
    // order below is due in five days and has not arrived.
    on(1, 12, (later) => markArrived(later, id));
  });
  on(3, 16, (shop) => order(shop, 'Soft leather sandal for swollen feet', '9', 1499_00));
}

/**
 * The steps build on each other: the shoe needs the school's id, and both bookings need the
 * shoe's.
 */
function bookSchool(shop: ShopContext, { article }: Sample): void {
  const contact = { contactName: 'Mrs Thomas', phone: phoneNumber(301), classes: ['3', '4', '5'] };
  const { id } = saveSchool(shop, schoolRequest.parse({ name: 'Gulmohar Hill School', ...contact }));
  const shoe = addSchoolShoe(shop, id, { articleId: article('TT-501').id, colour: 'Black', gender: 'ALL' });
  // A function, not a value, so that each booking gets an id of its own.
  const booking = () => ({ id: randomUUID(), schoolShoeId: shoe.id });
  bookClass(shop, id, classBookingRequest.parse({ ...booking(), className: '4', sizes: { 1: 6, 2: 9, 3: 5 } }));
  const pupil = { className: '3', studentName: 'Rohan Das', size: '13C', parentPhone: phoneNumber(302) };
  bookPupil(shop, id, bookingRequest.parse({ ...booking(), ...pupil }));
}

export function planCustomers(sample: Sample): void {
  const { on, customers } = sample;
  planUdhaar(sample);
  planWishes(sample);
  for (const [index, { measuredDaysAgo, ...child }] of CHILDREN.entries())
    on(measuredDaysAgo, 17, (shop) =>
      addFamilyMember(shop, made(customers[index]).id, familyMemberRequest.parse({ ...child, isChild: true })),
    );
  on(13, 12, (shop) => bookSchool(shop, sample));
  // An hour after the plan of offers saves the Zipzora discount on the same day, so the message
  // announces something that exists.
  on(12, 11, (shop) => {
    const message = { en: 'Zipzora sports shoes are 10% off all month.' };
    const offer = { occasion: 'OTHER', title: 'Zipzora offer', message, filters: { boughtWithinDays: 7 } };
    sendBroadcast(shop, sendBroadcastRequest.parse({ id: randomUUID(), ...offer }));
  });
}
