import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { ClaimView } from '@mirvo/domain/api/claims.ts';
import type { ConsignmentReport } from '@mirvo/domain/api/consignment.ts';
import type { CreditNoteList } from '@mirvo/domain/api/creditNotes.ts';
import type { CustomerBalances } from '@mirvo/domain/api/customers.ts';
import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { SalePreview } from '@mirvo/domain/api/sales.ts';
import { istDatePlusDays } from '@mirvo/domain/dates.ts';
import { addClaim, bookExchange, returnOf } from '../afterSales.ts';
import { saleOf, sell } from '../arrange.ts';
import { billParty } from '../arrangeWholesale.ts';
import { STOCK_STEPS } from './stockSteps.ts';
import { inCash, newId, NothingYet, type Step, TODAY, type World } from './world.ts';

const reason = 'Mistake';

/** One of those that the walk has made, if any. A step that finds none is left out. */
function some<T>({ pick }: World, made: readonly T[]): T {
  if (made.length === 0) throw new NothingYet();
  return pick(made);
}

const balancesOf = async ({ shop }: World, id: string) =>
  (await shop.get<{ balances: CustomerBalances }>(`/customers/${id}`)).balances;
const partOf = ({ roll, chance }: World, whole: number) =>
  chance(0.5) ? whole : Math.max(1, Math.round(roll() * whole));

function randomPair({ pick, shoes }: World) {
  const shoe = pick(shoes);
  return { shoe, size: pick(['7', '8', '9']), pair: pick(shoe.variants) };
}

async function retailBill(world: World): Promise<number> {
  const { shop, pick, chance, customers, bills } = world;
  const lines = [{ ...randomPair(world).pair, qty: pick([1, 1, 2, 3]) }];
  if (chance(0.3)) lines.push({ ...randomPair(world).pair, qty: 1 });
  const customer = chance(0.7) ? pick(customers) : undefined;
  const sale = saleOf(lines, { customerId: customer?.id, billDiscount: chance(0.2) ? 37_35 : undefined });
  const { total, pairs } = (await shop.post<SalePreview>('/sales/preview', sale)).totals;
  const balances = customer ? await balancesOf(world, customer.id) : { ADVANCE: 0, CREDIT_NOTE: 0 };
  const mode = customer ? pick(['UDHAAR', 'ADVANCE', 'CREDIT_NOTE', 'UPI', 'CASH'] as const) : 'CASH';
  const most = mode === 'ADVANCE' || mode === 'CREDIT_NOTE' ? balances[mode] : total;
  const amount = Math.max(0, Math.min(partOf(world, total), most));
  const payments = [{ mode, amount }, ...inCash(total - amount)].filter((row) => row.amount > 0);
  bills.push({ ...(await sell(shop, lines, { ...sale, payments })), retail: true, pairs, untaxedFreight: 0 });
  return -pairs;
}

async function partyBill(world: World): Promise<number> {
  const { shop, pick, parties, bills } = world;
  const { shoe, size } = randomPair(world);
  const qty = pick([1, 2, 4]);
  const line = { type: 'GRID' as const, articleId: shoe.id, colour: 'Black', sizes: { [size]: qty } };
  const [charges, chargesGstBp] = pick([[0, 0] as const, [1500_00, 0] as const, [900_00, 1800] as const]);
  const terms = { charges, chargesGstBp, dueDate: istDatePlusDays(pick([0, 7, 30])) };
  const { id } = await billParty(shop, pick(parties), [line], terms);
  const bill = await shop.get<InvoiceView>(`/sales/invoices/${id}`);
  bills.push({ ...bill, retail: false, pairs: qty, untaxedFreight: chargesGstBp ? 0 : charges });
  return -qty;
}

async function receipt(world: World): Promise<number> {
  const { shop, pick, customers, parties, receipts } = world;
  const customerId = pick([...customers, ...parties]).id;
  const amount = partOf(world, (await balancesOf(world, customerId)).UDHAAR);
  if (amount <= 1) throw new NothingYet();
  const { id } = newId();
  await shop.post('/customers/receipts', { id, customerId, payments: inCash(amount) });
  receipts.push(id);
  return 0;
}

async function namedReceipt(world: World): Promise<number> {
  const { shop, pick, parties } = world;
  const customerId = pick(parties).id;
  const { bills } = await shop.get<{ bills: { invoiceId: string; outstanding: number }[] }>(
    `/wholesale/parties/${customerId}/outstanding`,
  );
  const { invoiceId, outstanding } = some(world, bills);
  const amount = partOf(world, outstanding);
  const allocations = [{ invoiceId, amount }];
  await shop.post('/wholesale/receipts', {
    ...newId(),
    customerId,
    date: TODAY,
    payments: inCash(amount),
    allocations,
  });
  return 0;
}

async function takeCheque({ shop, pick, parties, cheques }: World): Promise<number> {
  const { id } = newId();
  const amount = pick([500_00, 3000_00, 12_000_00]);
  await shop.post('/wholesale/cheques', {
    id,
    customerId: pick(parties).id,
    chequeNo: '4512',
    chequeDate: TODAY,
    amount,
  });
  cheques.push(id);
  return 0;
}

async function bringBack(world: World): Promise<number> {
  const { shop, pick, chance, bills, notes, shoes } = world;
  const bill = some(world, bills);
  const invoiceLineId = pick(bill.lines).id;
  const condition = pick(['RESALEABLE', 'DAMAGED'] as const);
  const newLines = bill.retail && chance(0.4) ? [{ variantId: pick(pick(shoes).variants).variantId, qty: 1 }] : [];
  const request = returnOf(bill, { invoiceLineId, condition }, { newLines, settle: pick(['CREDIT', 'REFUND']) });
  const { creditNote, exchange } = await bookExchange(shop, request);
  notes.push({ id: creditNote.id, pairs: 1 });
  if (exchange) bills.push({ ...exchange, retail: true, pairs: 1, untaxedFreight: 0 });
  return exchange ? 0 : 1;
}

async function settleClaim(world: World): Promise<number> {
  const { shop, pick, chance, bills, notes, claims, suppliers } = world;
  const claim = await addClaim(shop, some(world, bills), { supplierId: pick(suppliers).id });
  const { id, price, customerId } = claim;
  claims.push(claim);
  const amount = partOf(world, price ?? 0);
  const takePair = chance(0.7);
  const resolution = pick(customerId ? (['CREDIT', 'REFUND', 'REPLACE'] as const) : (['REFUND', 'REPLACE'] as const));
  const details = { CREDIT: { amount }, REFUND: { refund: inCash(amount) }, REPLACE: {} }[resolution];
  await shop.post<ClaimView>(`/claims/${id}/resolve`, { resolution, takePair, ...details });
  const cameIn = takePair ? 1 : 0;
  if (resolution === 'REPLACE') return cameIn - 1;
  const { rows } = await shop.get<CreditNoteList>('/aftersales/credit-notes', { from: TODAY, to: TODAY });
  notes.push({ id: rows[0]?.id ?? '', pairs: cameIn });
  return cameIn;
}

/** The supplier answers on the same day. */
async function claimFromSupplier(world: World): Promise<number> {
  const { shop, pick, claims, shoes, places } = world;
  const path = `/claims/${some(world, claims).id}`;
  const { pairInStock, customerStatus, variantId } = (await shop.get<ClaimView>(path)).claim;
  // The pair of an open claim may have come in at the desk, which the claim does not tell.
  if (customerStatus === 'OPEN') throw new NothingYet();
  // The claimed pair may have been written off or repaired meanwhile, and then does not leave the books again.
  const stocks = shoes.map(({ id }) => shop.get<ArticleStock>(`/articles/${id}`, { locationId: places[0] }));
  const cells = (await Promise.all(stocks)).flatMap(({ rows }) => rows.flatMap((row) => row.cells));
  const isHere = pairInStock && cells.some((cell) => cell.variantId === variantId && cell.damaged > 0);
  await shop.post(`${path}/supplier/send`, {});
  const [answer, body, cameBack] = pick([
    ['accept', { mode: 'CREDIT', creditAmount: 500_00 }, 0] as const,
    ['accept', { mode: 'REPLACEMENT' }, 1] as const,
    ['reject', { reason, disposal: 'SECONDS' }, 1] as const,
    ['reject', { reason, disposal: 'WRITE_OFF' }, 0] as const,
  ]);
  await shop.post(`${path}/supplier/${answer}`, body);
  return cameBack - (isHere ? 1 : 0);
}

async function buy(world: World): Promise<number> {
  const { shop, pick, chance, suppliers, purchases, shoes, places } = world;
  const qty = pick([2, 5, 8]);
  const line = { articleId: pick(shoes).id, colour: 'Black', sizes: { [pick(['7', '8', '9'])]: qty }, rate: 500_00 };
  purchases.push(
    await shop.post('/purchases', {
      ...newId(),
      supplierId: pick(suppliers).id,
      lines: [line],
      consignment: chance(0.3),
      locationId: pick(places),
      freight: pick([0, 120_00]),
      payments: [],
    }),
  );
  return qty;
}

async function sendBack(world: World): Promise<number> {
  const { purchase, groups } = some(world, world.purchases);
  const { articleId, colour, qty = {} } = groups[0] ?? {};
  const line = { articleId, colour, sizes: { [Object.keys(qty)[0] ?? '']: 1 } };
  await world.shop.post('/purchase-returns', { ...newId(), purchaseId: purchase.id, lines: [line] });
  return -1;
}

async function returnUnsold({ shop, pick, suppliers }: World): Promise<number> {
  const supplierId = pick(suppliers).id;
  const { suppliers: rows } = await shop.get<ConsignmentReport>('/consignment/report', { supplierId });
  await shop.post('/consignment/returns', { ...newId(), supplierId, all: true });
  return -(rows[0]?.inHand ?? 0);
}

async function cancelBill(world: World): Promise<number> {
  const bill = some(world, world.bills);
  await world.shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason });
  bill.untaxedFreight = 0;
  return bill.pairs;
}

async function cancelNote(world: World): Promise<number> {
  const { id, pairs } = some(world, world.notes);
  await world.shop.post(`/aftersales/credit-notes/${id}/cancel`, { reason });
  return -pairs;
}

async function cancelPurchase(world: World): Promise<number> {
  const { purchase } = some(world, world.purchases);
  await world.shop.post(`/purchases/${purchase.id}/cancel`, { reason });
  return -purchase.pairs;
}

/** A step that moves no pairs. */
const ofMoney = (work: (world: World) => Promise<unknown>) => async (world: World) => {
  await work(world);
  return 0;
};

const anyone = ({ pick, customers, parties }: World) => pick([...customers, ...parties]).id;

/** What people do in a shop. A new kind of step needs nothing but an entry here. */
export const STEPS: Record<string, Step> = {
  ...STOCK_STEPS,
  retailBill: { weight: 4, take: retailBill },
  partyBill: { weight: 3, take: partyBill },
  receipt: { weight: 2, take: receipt },
  namedReceipt: { take: namedReceipt },
  cheque: { take: takeCheque },
  bringBack: { weight: 3, take: bringBack },
  settleClaim: { weight: 2, take: settleClaim },
  claimFromSupplier: { take: claimFromSupplier },
  buy: { weight: 2, take: buy },
  sendBack: { take: sendBack },
  returnUnsold: { weight: 0.5, take: returnUnsold },
  cancelBill: { weight: 2, undoes: true, take: cancelBill },
  cancelNote: { undoes: true, take: cancelNote },
  cancelPurchase: { undoes: true, take: cancelPurchase },
  bounceCheque: {
    undoes: true,
    take: ofMoney((world) =>
      world.shop.post(`/wholesale/cheques/${some(world, world.cheques)}/bounce`, {
        date: TODAY,
        charge: world.pick([0, 250_00]),
      }),
    ),
  },
  cancelReceipt: {
    undoes: true,
    take: ofMoney((world) => world.shop.post(`/customers/receipts/${some(world, world.receipts)}/cancel`, { reason })),
  },
  takeAdvance: {
    take: ofMoney((world) =>
      world.shop.post('/customers/advances', { ...newId(), customerId: anyone(world), payments: inCash(2000_00) }),
    ),
  },
  refundBalance: {
    take: ofMoney(async (world) => {
      const [customerId, account] = [anyone(world), world.pick(['ADVANCE', 'CREDIT_NOTE'] as const)];
      const amount = partOf(world, (await balancesOf(world, customerId))[account]);
      if (amount <= 1) throw new NothingYet();
      await world.shop.post('/customers/refunds', { ...newId(), customerId, account, payments: inCash(amount) });
    }),
  },
  paySupplier: {
    take: ofMoney(({ shop, pick, suppliers }) =>
      shop.post(`/suppliers/${pick(suppliers).id}/payments`, { ...newId(), payments: inCash(pick([700_00, 4000_00])) }),
    ),
  },
  claimOutsideBooks: {
    take: ofMoney(async ({ shop, pick, customers }) => {
      const { id } = await addClaim(shop, null, { articleName: 'Old sandal', customerId: pick(customers).id });
      const settled = pick([
        { resolution: 'CREDIT', amount: 150_00 },
        { resolution: 'REFUND', refund: inCash(200_00) },
      ]);
      await shop.post(`/claims/${id}/resolve`, settled);
    }),
  },
  spend: {
    take: ofMoney(({ shop }) =>
      shop.post('/accounts/expenses', { ...newId(), category: 'Rent', amount: 300_00, mode: 'CASH' }),
    ),
  },
  settleSold: {
    take: ofMoney(({ shop, pick, suppliers }) =>
      shop.post('/consignment/settlements', { ...newId(), supplierId: pick(suppliers).id }),
    ),
  },
};
