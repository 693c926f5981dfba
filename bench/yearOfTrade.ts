/*
 * Fills a shop's books with enough customers, stock and sales to measure against. Customers and
 * their special orders go through the ordinary saving functions, while purchases and bills are
 * multiplied by reading back one booked record, with its lines and stock move, and inserting
 * altered copies. The functions share nothing but the shop's records, and all of them draw on its
 * variants, so the catalogue has to exist first. The bill to repeat must already be booked,
 * because its rows are the model for the copies.
 */
import { randomUUID } from 'node:crypto';
import { savePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import { newSpecialOrderRequest } from '@mirvo/domain/api/specialOrders.ts';
import { saveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { articles, variants, type StoredVariant } from '../server/src/articles/records.ts';
import type { ShopContext } from '../server/src/core/shopContext.ts';
import { stockLevels, stockMoves } from '../server/src/core/stockJournal.ts';
import { createSpecialOrder } from '../server/src/crm/specialOrders.ts';
import { storeNewCustomer } from '../server/src/customers/saveCustomer.ts';
import { postPurchase } from '../server/src/purchases/postPurchase.ts';
import { purchases } from '../server/src/purchases/records.ts';
import { invoiceLines, invoices } from '../server/src/sales/records.ts';
import { saveSupplier } from '../server/src/suppliers/saveSupplier.ts';

// One purchase and one bill are booked as a shop would. Their copies go straight into the books, which takes seconds
// in place of minutes.

const DAYS = 365;
const SUPPLIERS = 20;
const ARTICLES_PER_PURCHASE = 25;
/** Each variant came twice, a pair at a time. */
const DELIVERIES = 2;
const CUSTOMERS = 5000;
/**
 * Only the first 100 customers get an order, or fewer if the shop has fewer variants.
 */
const OPEN_ORDERS = 100;

/**
 * Holds just the members that tell one pair from another, under the names that lines and moves
 * use. Spread over a model row, it swaps the pair and leaves quantity, rate and the rest as
 * booked.
 */
const itemOf = ({ id: variantId, articleId, colour, size }: StoredVariant) => ({ variantId, articleId, colour, size });

/** Everybody who ever bought, and what some of them still wait for: half of it named only in words. */
export function addCustomers(shop: ShopContext): void {
  const pairs = variants.list(shop, { limit: OPEN_ORDERS });
  for (let n = 0; n < CUSTOMERS; n++) {
    // Adding n keeps each phone number distinct and ten digits long, from 9800000000 to
    // 9800004999.
    const { id: customerId } = storeNewCustomer(shop, { name: `Customer ${n}`, phone: String(98_000_00000 + n) });
    const pair = pairs[n];
    if (!pair) continue;
    const wanted = n % 2 ? { variantId: pair.id } : { articleText: 'Leather derby', size: pair.size };
    createSpecialOrder(shop, newSpecialOrderRequest.parse({ id: randomUUID(), customerId, ...wanted }));
  }
}

/** Two pairs of every variant, bought in the two years before last. */
export function buyStock(shop: ShopContext): void {
  const supplierIds = Array.from(
    { length: SUPPLIERS },
    (_, n) => saveSupplier(shop, saveSupplierRequest.parse({ name: `Supplier ${n}`, kind: 'SUPPLIER' })).id,
  );
  const made = [...Map.groupBy(variants.list(shop), (variant) => variant.articleId)];
  const [articleId = '', [{ colour, size } = { colour: '', size: '' }] = []] = made[0] ?? [];
  const lines = [{ articleId, colour, sizes: { [size]: 1 }, rate: 500_00 }];
  const bill = { id: randomUUID(), supplierId: supplierIds[0], billNo: 'B', lines };
  postPurchase(shop, savePurchaseRequest.parse(bill));
  const model = purchases.get(shop, bill.id);
  const [modelLine] = model.lines;
  const [modelMove] = stockMoves.list(shop, { where: { refId: bill.id } });
  if (!modelLine || !modelMove) throw new Error('The purchase moved nothing');

  for (let first = 0; first < made.length; first += ARTICLES_PER_PURCHASE) {
    const part = made.slice(first, first + ARTICLES_PER_PURCHASE);
    const number = first / ARTICLES_PER_PURCHASE;
    // The number counts the purchases from 0, so suppliers take turns: purchase 19 goes to the
    // last of the 20, purchase 20 to the first again.
    const supplierId = supplierIds[number % SUPPLIERS] ?? '';
    const bought = part.flatMap(([, run]) => run.map(itemOf));
    const articleIds = part.map(([id]) => id);
    for (const id of articleIds) articles.update(shop, id, { supplierId });
    for (let delivery = 1; delivery <= DELIVERIES; delivery++) {
      // Purchase 3 is dated 368 days back in its first delivery and 733 in its second. No copy is
      // younger than 365 days, so the stock is there before a year of sales that ends today.
      const copy = { id: randomUUID(), date: addDays(shop.today, -DAYS * delivery - (number % DAYS)) };
      const copiedLines = bought.map((item) => ({ ...modelLine, ...item }));
      purchases.insert(shop, { ...model, ...copy, supplierId, articleIds, lines: copiedLines });
      for (const item of bought)
        stockMoves.insert(shop, { ...modelMove, ...item, ...copy, id: randomUUID(), refId: copy.id });
    }
    for (const { articleId: ofArticle, variantId } of bought) {
      const { locationId } = modelMove;
      const level = { articleId: ofArticle, variantId, locationId, GOOD: DELIVERIES, DAMAGED: 0, SECONDS: 0 };
      // The copies bypass the posting that would count them, so the level is written outright. Its
      // two good pairs hold only while the model purchase buys a single pair.
      stockLevels.put(shop, { id: `${variantId}@${locationId}`, ...level });
    }
  }
}

/** Copies a bill over the past year, each time with other pairs. Nobody has bought the last third of the catalogue. */
export function repeatBill(shop: ShopContext, billId: string, bills: number): void {
  const pairs = variants.list(shop);
  // With 900 variants, 600 sell, and the remainder below never reaches the last 300.
  const selling = Math.round((pairs.length * 2) / 3);
  const bill = invoices.get(shop, billId);
  const lines = invoiceLines.list(shop, { where: { invoiceId: billId } });
  const [move] = stockMoves.list(shop, { where: { refId: billId } });
  if (!move) throw new Error('The bill moved nothing');
  for (let n = 1; n <= bills; n++) {
    const copy = { id: randomUUID(), date: addDays(bill.date, -(n % DAYS)) };
    invoices.insert(shop, { ...bill, ...copy, number: `Y/${n}`, serial: n, series: 'Y' });
    for (const [index, line] of lines.entries()) {
      // The large step scatters the bills over the catalogue, and the index gives neighbouring
      // lines different pairs. With 600 selling, bill 1 starts at pair 119 and bill 2 at pair 238.
      const pair = pairs[(n * 7919 + index) % selling];
      const sold = { ...(pair && itemOf(pair)), date: copy.date };
      invoiceLines.insert(shop, { ...line, ...sold, id: randomUUID(), invoiceId: copy.id });
      stockMoves.insert(shop, { ...move, ...sold, id: randomUUID(), refId: copy.id });
    }
  }
}
