import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { articles, type StoredVariant } from '../server/src/articles/records.ts';
import { addVariant, draftArticle } from '../server/src/articles/saveArticle.ts';
import type { ShopContext } from '../server/src/core/shopContext.ts';
import { devices } from '../server/src/core/shopRecords.ts';
import type { ShopServer } from '../server/src/core/shopServer.ts';
import { startServer } from '../server/src/core/startServer.ts';
import { transact } from '../server/src/core/transact.ts';
import { addOffer, sell } from '../server/src/testing/arrange.ts';
import { openShop, type TestShop } from '../server/src/testing/testShop.ts';
import { addCustomers, buyStock, repeatBill } from './yearOfTrade.ts';

const SIZES = ['6', '7', '8', '9', '10'];
const COLOURS = [{ name: 'Black' }, { name: 'Brown' }];
const STYLES = ['Leather derby', 'Running shoe', 'Kolhapuri chappal', 'School shoe', 'Party sandal'];
/** No measurement sells more than this many different pairs. */
const STOCKED = 500;
const NEVER_LOCKS = { settings: { autoLockMinutes: 0 } };

let nextBarcode = 20_000_001;

export interface BenchShop {
  owner: TestShop;
  /** A barcode of a pair in stock. The first 500 all differ, and are spread over the whole catalogue. */
  barcode(n: number): string;
}

/** Straight into the books: over the API, 5,000 articles would take longer than all the measuring. */
function addArticles(shop: ShopContext, variantCount: number): StoredVariant[] {
  return Array.from({ length: variantCount / (SIZES.length * COLOURS.length) }).flatMap((_, n) => {
    // From ₹499 to ₹4,399, so that a bill has both GST rates.
    const mrp = 499_00 + ((n * 7) % 40) * 100_00;
    const name = `${STYLES[n % STYLES.length]} ${n}`;
    const fields = { articleNo: `A${n}`, name, sizes: SIZES, colours: COLOURS, hsn: '6403', mrp, cost: mrp / 2 };
    const article = draftArticle(shop, randomUUID(), fields);
    articles.put(shop, article);
    return COLOURS.flatMap(({ name: colour }) =>
      SIZES.map((size) => addVariant(shop, { articleId: article.id, colour, size }, String(nextBarcode++))),
    );
  });
}

async function fillShop(
  server: ShopServer,
  owner: TestShop,
  variantCount: number,
  yearOfBills: number,
): Promise<BenchShop> {
  const device = server.db.transaction(() => devices.get({ db: server.db, id: owner.id }, owner.session.device.id));
  const caller = { shopId: owner.id, staff: owner.staff, device };
  const variants = transact(server, caller, (shop) => addArticles(shop, variantCount));
  if (yearOfBills > 0) {
    transact(server, caller, buyStock);
    transact(server, caller, addCustomers);
  }
  const stocked = variants.filter((_, index) => index % (variantCount / STOCKED) === 0);
  await owner.post('/stock/set', { reason: 'OPENING', cells: stocked.map(({ id }) => ({ variantId: id, qty: 50 })) });
  await addOffer(owner);
  if (yearOfBills > 0) {
    const { invoice } = await sell(
      owner,
      stocked.slice(0, 3).map(({ id }) => ({ variantId: id })),
    );
    transact(server, caller, (shop) => repeatBill(shop, invoice.id, yearOfBills));
  }
  // A stride that shares no factor with the count visits every pair, and a different article each time.
  return { owner, barcode: (n) => stocked[(n * 37) % STOCKED]?.barcode ?? '' };
}

export type BenchShops = Awaited<ReturnType<typeof startBenchShops>>;

/** A local server whose shops are filled when they are first asked for. No figure includes its own time. */
export async function startBenchShops() {
  const reviewCode = randomUUID();
  const pageFolder = join(import.meta.dirname, '../app/renderer');
  const { server, url, close } = await startServer({
    host: '127.0.0.1',
    port: 0,
    reviewCode,
    dataFolder: null,
    pageFolder,
  });
  const shops = new Map<string, BenchShop>();
  return {
    /** `bills` were made over the past year, out of stock that was bought before. */
    async withVariants(count: number, { bills = 0 } = {}): Promise<BenchShop> {
      const key = `${count} ${bills}`;
      const shop =
        shops.get(key) ?? (await fillShop(server, await openShop(url, reviewCode, NEVER_LOCKS), count, bills));
      shops.set(key, shop);
      return shop;
    },
    [Symbol.asyncDispose]: close,
  };
}
