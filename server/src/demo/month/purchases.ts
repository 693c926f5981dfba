/*
 * Keeps the shelves filled and the suppliers' accounts moving: deliveries, a debit note, part
 * payments, a scheme, goods on sale or return and open orders. Deliveries and orders take their
 * quantities from `refillLines` when they run, so they answer to what the counter has sold by
 * then. Payments likewise follow the balance of the day, which the deliveries before them have
 * raised.
 */
import { randomUUID } from 'node:crypto';
import { saveDebitNoteRequest } from '@mirvo/domain/api/debitNotes.ts';
import { purchaseOrderRequest } from '@mirvo/domain/api/purchaseOrders.ts';
import { savePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import { saveSchemeRequest } from '@mirvo/domain/api/supplierSchemes.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { postDebitNote } from '#purchases/debitNotes.ts';
import { createPurchaseOrder } from '#purchases/orders.ts';
import { postPurchase } from '#purchases/postPurchase.ts';
import { saveScheme } from '#purchases/schemes.ts';
import { paySupplier, setSupplierOpening, supplierBalance } from '#suppliers/account.ts';
import { onShelf, plentiful, runOf, type SampleArticle } from '../articles.ts';
import { MONTH } from '../diary.ts';
import { paidBy } from '../people.ts';
import type { Sample } from '../sample.ts';

/** Enough of each size to fill its shelf again, and at least a pair. */
function refillLines(shop: ShopContext, { id, cost, pairs }: SampleArticle) {
  // One line for each colour, with its sizes gathered in it.
  return Array.from(
    Map.groupBy(pairs, (pair) => pair.colour),
    ([colour, run]) => {
      // With room for 4 and 1 on the shelf, 3 are bought. A shelf that is full or overfull still
      // gets 1, so no size has a quantity of zero or less.
      const sizes = Object.fromEntries(run.map((pair) => [pair.size, Math.max(1, pair.full - onShelf(shop, pair))]));
      return { articleId: id, colour, sizes, rate: cost };
    },
  );
}

function sendBack(shop: ShopContext, purchaseId: string, faulty: SampleArticle): void {
  // The pair is chosen from the stock at that hour, not from the lines of the purchase.
  const { articleId, colour, size } = plentiful(shop, faulty);
  const lines = [{ articleId, colour, sizes: { [size]: 1 } }];
  postDebitNote(shop, saveDebitNoteRequest.parse({ id: randomUUID(), purchaseId, reason: 'Came stained', lines }));
}

export function planPurchases({ on, article, suppliers }: Sample): void {
  const { leather, sports, local } = suppliers;
  // The last row has a part of its own: goods are sent back from it, so it must keep `ZP-210`
  // among its articles.
  const deliveries: [daysAgo: number, supplierId: string, articleNos: string[]][] = [
    [23, leather, ['DR-102', 'DR-130']],
    [20, local, ['NL-301', 'NL-302', 'RM-401']],
    [17, sports, ['ZP-201', 'ZP-202', 'TT-501']],
    [8, local, ['NL-301', 'RM-401', 'RM-402', 'RM-410', 'CM-601']],
    [5, leather, ['DR-101', 'DR-102', 'DR-130']],
    [3, sports, ['ZP-202', 'ZP-210']],
  ];
  for (const [index, [daysAgo, supplierId, articleNos]] of deliveries.entries())
    on(daysAgo, 11, (shop) => {
      const lines = articleNos.flatMap((no) => refillLines(shop, article(no)));
      // The step of 37 gives each bill its own number: B-2140, B-2177, B-2214 and so on. The bill
      // is dated two days before the goods arrive.
      const bill = { billNo: `B-${2140 + index * 37}`, billDate: addDays(shop.today, -2) };
      const { purchase } = postPurchase(
        shop,
        savePurchaseRequest.parse({ id: randomUUID(), supplierId, ...bill, lines }),
      );
      // Noted here because the debit note needs the id of the purchase. An hour later the goods
      // are in stock.
      if (index === deliveries.length - 1) on(daysAgo, 12, (later) => sendBack(later, purchase.id, article('ZP-210')));
    });

  on(MONTH, 10, (shop) => {
    setSupplierOpening(shop, sports, 18_400_00);
    const slabs = [
      { reach: 50_000_00, kind: 'PERCENT', value: 200 },
      { reach: 1_50_000_00, kind: 'PERCENT', value: 350 },
    ];
    // Ninety days from the start of trading, so the scheme still has 60 to run.
    const terms = { brandId: null, basis: 'VALUE', fromDate: shop.today, toDate: addDays(shop.today, 90), slabs };
    saveScheme(shop, saveSchemeRequest.parse({ name: 'Quarterly target', supplierId: sports, ...terms }));
  });

  // The payments fall 12, 9 and 6 days ago, in the order of this list.
  for (const [index, supplierId] of [local, sports, leather].entries())
    on(12 - index * 3, 15, (shop) => {
      // Half of what is owed, rounded down to a multiple of 500 rupees: a balance of 37,300 gives
      // 18,650 and so 18,500. The rest stays owed.
      const roundHalf = Math.floor(supplierBalance(shop, supplierId) / 2 / 500_00) * 500_00;
      paySupplier(shop, supplierId, { id: randomUUID(), payments: paidBy('BANK', roundHalf) });
    });

  on(15, 12, (shop) => {
    const lines = [{ ...runOf(article('TT-520'), 2), rate: 330_00 }];
    const onSaleOrReturn = { supplierId: sports, billNo: 'SR-88', consignment: true, lines };
    postPurchase(shop, savePurchaseRequest.parse({ id: randomUUID(), ...onSaleOrReturn }));
  });

  // Each order is due in seven days, so the first was expected yesterday and the second is
  // expected in five days.
  const orders = [
    [8, local, 'NL-302'],
    [2, sports, 'ZP-201'],
  ] as const;
  for (const [daysAgo, supplierId, no] of orders)
    on(daysAgo, 17, (shop) => {
      const order = { supplierId, expectedDate: addDays(shop.today, 7), lines: refillLines(shop, article(no)) };
      createPurchaseOrder(shop, purchaseOrderRequest.parse({ id: randomUUID(), ...order }));
    });
}
