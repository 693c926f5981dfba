/*
 * Turns agreed goods into a booked wholesale invoice. `postWholesaleBill` resolves the request
 * into goods and checks lots and rates, then `billGoods` prices them and does the booking, which
 * also serves goods that left earlier on a challan. The order matters: pricing and its checks come
 * first, then the number, whose journal source ties the stock and money entries to the bill. The
 * stored invoice follows, and after it the lines, the wholesale record and the cartons and lots
 * that refer to it.
 */
import { randomUUID } from 'node:crypto';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { SavedBill, WholesaleBillRequest } from '@mirvo/domain/api/wholesale/bills.ts';
import type { HsnSummaryRow, PricedBillLine } from '@mirvo/domain/billCalculator.ts';
import { splitExclusiveGst } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import { shareInOrder } from '@mirvo/domain/wholesale.ts';
import { getPair, lineItemOf, mrpOf } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock } from '#core/stockJournal.ts';
import { documentCustomer } from '#customers/records.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceSource } from '#sales/invoiceViews.ts';
import { stockFacts } from '#sales/postSale.ts';
import { invoiceLines, invoices, type StoredInvoice, type StoredInvoiceLine } from '#sales/records.ts';
import { settleBill } from '#sales/settle.ts';
import { countStickersBack } from '#stock/marks.ts';
import { registerChequesOf } from './cheques.ts';
import { commissionOn } from './commission.ts';
import { goodsOf, requireRatesAboveCost, shortagesOf } from './goods.ts';
import { getParty, type Party } from './parties.ts';
import { checkCredit, priceGoods, requireTotal, usualDueDate } from './pricing.ts';
import { stickerOf } from './rates.ts';
import { agents, cartons, lots, wholesaleBills, type Goods, type TradeItem, type WholesaleBill } from './records.ts';

const BILL_SERIES = 'WS';

/** The service code of goods transport, under which freight stands in a bill's HSN summary. */
const FREIGHT_SAC = '9965';

type BillTerms = Omit<WholesaleBillRequest, 'customerId' | 'lines'> & Partial<Pick<WholesaleBill, 'order' | 'challan'>>;

/** Notes what stands on the stickers of the pairs that leave, and what they cost. */
export const withStickers = (shop: ShopContext, goods: Goods): Goods => ({
  ...goods,
  items: goods.items.map((item) => {
    const pair = getPair(shop, item.variantId);
    return { ...item, mrp: stickerOf(shop, pair), cost: pair.article.cost };
  }),
});

/** Moves the pairs out of the main location, or with a `sign` of 1 into it. Their stickers go along. */
export function moveGoods(
  shop: ShopContext,
  source: JournalSource,
  items: readonly TradeItem[],
  type: StockMoveType,
  sign: 1 | -1 = -1,
): void {
  // The cost noted on the item wins over the article's present one. A cost of 0 on both counts as
  // unknown and is passed on as null.
  const changes = items.map((item) => ({
    ...item,
    type,
    qty: sign * item.qty,
    cost: item.cost || articles.get(shop, item.articleId).cost || null,
  }));
  moveStock(shop, source, changes, { allowNegative: shop.settings.allowNegativeStock });
  // The sticker count moves with the stock, in the same direction: 6 pairs sold give -6 in both,
  // and taken back give 6. Items without a noted MRP are passed over.
  for (const { variantId, mrp, qty } of items) if (mrp) countStickersBack(shop, variantId, mrp, sign * qty);
}

function invoiceLine(
  shop: ShopContext,
  invoice: StoredInvoice,
  item: TradeItem,
  price: PricedBillLine,
  index: number,
): StoredInvoiceLine {
  const { articleId, size } = item;
  // The fields named here are taken out so that `amounts` does not carry them into the stored
  // line.
  const { belowCost, gapEdge, net, netPerPair, ...amounts } = price;
  const { id: invoiceId, date, status, kind, customerId } = invoice;
  const article = articles.get(shop, articleId);
  return {
    id: randomUUID(),
    invoiceId,
    date,
    status,
    kind,
    customerId,
    lineNo: index + 1,
    ...lineItemOf(item),
    ...amounts,
    ...stockFacts(shop, article, item, date),
    bucket: 'GOOD',
    oldMrp: false,
    mrp: item.mrp ?? mrpOf(article, size),
    manualDiscount: 0,
    offerDiscount: 0,
    offerId: null,
    offerName: null,
    salesmanId: null,
    salesmanName: null,
    familyMemberId: null,
    returnedQty: 0,
  };
}

/** What is not paid comes off what the shop holds of the party, and only the rest goes on credit. */
function tendersOf(shop: ShopContext, party: Party, total: number, payments: readonly Tender[]): Tender[] {
  // UDHAAR rows in the request are ignored, since the amount on credit is worked out below from
  // what remains.
  const paid = payments.filter(({ mode }) => mode !== 'UDHAAR');
  const balances = customerLedger.balances(shop, party.id);
  const modes = ['ADVANCE', 'CREDIT_NOTE'] as const;
  // What the request already draws from the advance or the credit notes is deducted, so the same
  // money is not used twice.
  const held = modes.map((mode) => balances[mode] - totalOf(paid.filter((row) => row.mode === mode)));
  // The Infinity at the end takes whatever the held money does not cover. For a total of 10000
  // with 4000 in cash, an advance of 1500 and credit notes of 500, the 6000 left splits into 1500,
  // 500 and 4000 on UDHAAR.
  const shares = shareInOrder(total - totalOf(paid), [...held, Infinity]);
  const rest = [...modes, 'UDHAAR' as const].map((mode, index) => ({ mode, amount: shares[index] ?? 0 }));
  return [...paid, ...rest].filter((row) => row.amount > 0);
}

function takePayment(shop: ShopContext, source: JournalSource, party: Party, total: number, terms: BillTerms) {
  const { payments = [], dueDate = usualDueDate(shop, party) } = terms;
  // A due date of today still passes; only an earlier one is refused.
  if (dueDate < shop.today) throw refusal('DATE_INVALID');
  const tenders = tendersOf(shop, party, total, payments);
  const onCredit = totalOf(tenders.filter((row) => row.mode === 'UDHAAR'));
  // `settleBill` asks about the limit by itself, and one approval answers for both reasons.
  if (onCredit > 0 && checkCredit(shop, party, onCredit).reasons[0] === 'OVERDUE')
    shop.requireApproval('CREDIT_LIMIT', { amount: onCredit, customer: party.name });
  return settleBill(shop, source, { total, customer: party, tenders, dueDate });
}

function freightRow({ charges = 0, chargesGstBp = 0 }: BillTerms, invoice: StoredInvoice): HsnSummaryRow[] {
  // Freight without GST gets no row in the HSN summary. Otherwise the whole charge is the taxable
  // value and the tax comes on top of it.
  if (charges === 0 || chargesGstBp === 0 || invoice.taxMode !== 'GST') return [];
  const taxes = splitExclusiveGst(charges, chargesGstBp, invoice.interState);
  return [{ hsn: FREIGHT_SAC, qty: 0, rateBp: chargesGstBp, taxable: charges, ...taxes }];
}

/**
 * The rates are stored beside the commission they gave, so a later change to the agent does not
 * alter what this bill records. Without an agent the id is null and the rates are zero and empty.
 */
function agentsShare(shop: ShopContext, party: Party, lines: StoredInvoiceLine[]) {
  const agent = agents.find(shop, party.agentId);
  const commissionRates = { commissionBp: agent?.commissionBp ?? 0, brandCommission: agent?.brandCommission ?? {} };
  return { agentId: agent?.id ?? null, commissionRates, commission: commissionOn(commissionRates, lines) };
}

/** A GSTIN holds its owner's PAN. A limit of 0 asks for neither. */
function requirePan({ settings }: ShopContext, { pan, gstin }: Party, total: number): void {
  const limit = settings.panThresholdPaise;
  // The total must exceed the limit, so a bill of exactly that amount needs no PAN.
  if (limit > 0 && total > limit && !pan && !gstin) throw refusal('PAN_REQUIRED');
}

/** Books a bill among the shop's invoices: its number, stock, payment, dues and the agent's commission. */
export function billGoods(shop: ShopContext, party: Party, agreed: Goods, terms: BillTerms): StoredInvoice {
  const { id, transport = null, order = null, challan = null } = terms;
  // The pairs of a challan left the stock when they were sent.
  const goods = challan ? agreed : withStickers(shop, agreed);
  const { taxMode, interState, totals, cost, ...priced } = priceGoods(shop, party, goods, terms);
  // These three checks come before the number is taken and stock or money moves.
  requireTotal(terms.expectTotal, totals.total);
  requireOpenDay(shop, shop.today);
  requirePan(shop, party, totals.total);

  const numbering = takeNumber(shop, BILL_SERIES, { prefix: shop.profile.invoicePrefix ?? '' });
  // The source is made from the id and number alone, because stock and payment are booked before
  // the invoice record exists.
  const source = invoiceSource({ id, ...numbering });
  if (!challan) moveGoods(shop, source, goods.items, 'SALE');
  // `takePayment` runs while this record is being put together. Its refusals, such as a past due
  // date, therefore come before the invoice is inserted, and its result becomes part of the
  // record.
  const invoice = invoices.insert(shop, {
    id,
    ...numbering,
    date: shop.today,
    createdAt: shop.now,
    kind: 'WHOLESALE',
    status: 'ACTIVE',
    offline: false,
    locationId: defaultLocation(shop).id,
    originalInvoiceId: null,
    estimateId: null,
    customerId: party.id,
    customer: documentCustomer(party),
    customerName: party.name,
    customerPhone: party.mobile,
    placeOfSupply: party.stateCode ?? shop.profile.stateCode,
    taxMode,
    gstMode: shop.settings.gstMode,
    exchangeDays: shop.settings.exchangeDays,
    interState,
    priceInclusive: false,
    ...totals,
    manualDiscount: 0,
    offerDiscount: 0,
    offers: [],
    couponCode: null,
    cost,
    ...takePayment(shop, source, party, totals.total, terms),
    loyaltyEarned: 0,
    cashierId: shop.staff.id,
    cashierName: shop.staff.name,
    salesmanId: null,
    salesmanName: null,
    notes: terms.notes || null,
    creditNotes: [],
    printed: false,
    cancelledAt: null,
    cancelledByName: null,
    cancelReason: null,
  });
  // Priced lines and items are matched by position, so `goods.items` must keep the order in which
  // it was priced. Sorting or filtering either one in between would put prices on the wrong pairs.
  const lines = priced.lines.flatMap((price, index) => {
    const item = goods.items[index];
    return item ? invoiceLines.insert(shop, invoiceLine(shop, invoice, item, price, index)) : [];
  });
  // The lines must be stored by now, as the commission is worked out from them. The record takes
  // the invoice's id, which is how the two are found together.
  wholesaleBills.insert(shop, {
    id,
    goods,
    packing: { pairs: totals.pairs, sets: goods.sets, cartons: goods.cartonIds.length },
    hsn: [...priced.hsn, ...freightRow(terms, invoice)],
    transport,
    order,
    challan,
    ...agentsShare(shop, party, lines),
  });

  const { number, total, udhaarAmount: udhaar } = invoice;
  // A carton also remembers the number of its bill, while a lot changes only its status.
  for (const cartonId of goods.cartonIds) cartons.update(shop, cartonId, { status: 'SOLD', invoiceNo: number });
  for (const lotId of goods.lotIds) lots.update(shop, lotId, { status: 'SOLD' });
  registerChequesOf(shop, invoice);
  audit(shop, 'INVOICE_CREATE', { number, customer: party.name, total, udhaar }, { entityId: id });
  shop.emit('invoice.created', { id });
  return invoice;
}

export const savedBill = ({ id, number, total }: StoredInvoice): SavedBill => ({ invoice: { id, number, total } });

export function postWholesaleBill(shop: ShopContext, request: WholesaleBillRequest): SavedBill {
  const party = getParty(shop, request.customerId);
  const goods = goodsOf(shop, party, request.lines);
  // Only pairs from odd-size lots are checked here, and the first shortage found is the one
  // reported. Other packs are left to `moveStock`, which is told whether the shop allows negative
  // stock.
  const [short] = shortagesOf(
    shop,
    goods.items.filter((item) => item.pack === 'LOT'),
  );
  if (short) throw refusal('LOT_EXCEEDS_STOCK', { size: short.size, available: short.available });
  requireRatesAboveCost(shop, goods.items);
  return savedBill(billGoods(shop, party, goods, request));
}
