import { randomUUID } from 'node:crypto';
import { savePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import { saveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { articles, variants, type StoredVariant } from '../server/src/articles/records.ts';
import type { ShopContext } from '../server/src/core/shopContext.ts';
import { stockLevels, stockMoves } from '../server/src/core/stockJournal.ts';
import { postPurchase } from '../server/src/purchases/postPurchase.ts';
import { purchases } from '../server/src/purchases/records.ts';
import { invoiceLines, invoices } from '../server/src/sales/records.ts';
import { saveSupplier } from '../server/src/suppliers/saveSupplier.ts';

// One purchase and one bill are booked as a shop would. Their copies go straight into the books, which takes seconds
// in place of minutes.

const DAYS = 365;
const SUPPLIERS = 20;
const ARTICLES_PER_PURCHASE = 25;
const PAIRS = 2;

const itemOf = ({ id: variantId, articleId, colour, size }: StoredVariant) => ({ variantId, articleId, colour, size });

/** Two pairs of every variant, bought in the year before last. */
export function buyStock(shop: ShopContext): void {
  const supplierIds = Array.from(
    { length: SUPPLIERS },
    (_, n) => saveSupplier(shop, saveSupplierRequest.parse({ name: `Supplier ${n}`, kind: 'SUPPLIER' })).id,
  );
  const made = [...Map.groupBy(variants.list(shop), (variant) => variant.articleId)];
  const [articleId = '', [{ colour, size } = { colour: '', size: '' }] = []] = made[0] ?? [];
  const lines = [{ articleId, colour, sizes: { [size]: PAIRS }, rate: 500_00 }];
  const bill = { id: randomUUID(), supplierId: supplierIds[0], billNo: 'B', lines };
  postPurchase(shop, savePurchaseRequest.parse(bill));
  const model = purchases.get(shop, bill.id);
  const [modelLine] = model.lines;
  const [modelMove] = stockMoves.list(shop, { where: { refId: bill.id } });
  if (!modelLine || !modelMove) throw new Error('The purchase moved nothing');

  for (let first = 0; first < made.length; first += ARTICLES_PER_PURCHASE) {
    const part = made.slice(first, first + ARTICLES_PER_PURCHASE);
    const number = first / ARTICLES_PER_PURCHASE;
    const supplierId = supplierIds[number % SUPPLIERS] ?? '';
    const copy = { id: randomUUID(), date: addDays(shop.today, -DAYS - (number % DAYS)) };
    const bought = part.flatMap(([, run]) => run.map(itemOf));
    const articleIds = part.map(([id]) => id);
    for (const id of articleIds) articles.update(shop, id, { supplierId });
    purchases.insert(shop, {
      ...model,
      ...copy,
      supplierId,
      articleIds,
      lines: bought.map((item) => ({ ...modelLine, ...item })),
    });
    for (const item of bought) {
      stockMoves.insert(shop, { ...modelMove, ...item, ...copy, id: randomUUID(), refId: copy.id });
      const { locationId } = modelMove;
      const id = `${item.variantId}@${locationId}`;
      const { variantId } = item;
      stockLevels.put(shop, {
        id,
        articleId: item.articleId,
        variantId,
        locationId,
        GOOD: PAIRS,
        DAMAGED: 0,
        SECONDS: 0,
      });
    }
  }
}

/** Copies a bill over the past year, each time with other pairs of the catalogue. */
export function repeatBill(shop: ShopContext, billId: string, bills: number): void {
  const pairs = variants.list(shop);
  const bill = invoices.get(shop, billId);
  const lines = invoiceLines.list(shop, { where: { invoiceId: billId } });
  const [move] = stockMoves.list(shop, { where: { refId: billId } });
  if (!move) throw new Error('The bill moved nothing');
  for (let n = 1; n <= bills; n++) {
    const copy = { id: randomUUID(), date: addDays(bill.date, -(n % DAYS)) };
    invoices.insert(shop, { ...bill, ...copy, number: `Y/${n}`, serial: n, series: 'Y' });
    for (const [index, line] of lines.entries()) {
      const pair = pairs[(n * 7919 + index) % pairs.length];
      const sold = { ...(pair && itemOf(pair)), date: copy.date };
      invoiceLines.insert(shop, { ...line, ...sold, id: randomUUID(), invoiceId: copy.id });
      stockMoves.insert(shop, { ...move, ...sold, id: randomUUID(), refId: copy.id });
    }
  }
}
