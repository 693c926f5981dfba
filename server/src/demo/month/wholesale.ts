/*
 * Plans the wholesale trade of the sample month: parties with an agent, bulk goods, bills, orders,
 * challans, cheques and cartons. One step at the start of the month runs openTrade, which sets up
 * the masters and buys the stock, and returns a Trade with the ids and helpers for building bill
 * lines. The other planners take that Trade and plan their steps from inside the first one, since
 * the ids do not exist earlier. Some papers are carried through to the end and others are left
 * open on purpose of the plan, so each list has both kinds.
 */
import { randomUUID } from 'node:crypto';
import { saveSetRatioRequest } from '@mirvo/domain/api/masters.ts';
import { savePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import type { WholesaleBillRequest } from '@mirvo/domain/api/wholesale/bills.ts';
import { saveAgentRequest } from '@mirvo/domain/api/wholesale/money.ts';
import { partyRatesRequest, savePartyRequest } from '@mirvo/domain/api/wholesale/parties.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { updateArticle } from '#articles/saveArticle.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { setRatios } from '#masters/records.ts';
import { saveSetRatio } from '#masters/saveMaster.ts';
import { postPurchase } from '#purchases/postPurchase.ts';
import { payAgent, saveAgent } from '#wholesale/agents.ts';
import { makeCartons } from '#wholesale/cartons.ts';
import { billChallan, postChallan } from '#wholesale/challans.ts';
import { addCheque, clearCheque, depositCheque } from '#wholesale/cheques.ts';
import { makeLot } from '#wholesale/cutSizes.ts';
import { dispatchOrder, postOrder } from '#wholesale/orders.ts';
import { saveParty, setOpeningBalance, setPartyRates } from '#wholesale/parties.ts';
import { postWholesaleBill } from '#wholesale/postBill.ts';
import { postReceipt } from '#wholesale/receipts.ts';
import { MEN, runOf } from '../articles.ts';
import { MONTH } from '../diary.ts';
import { made } from '../dice.ts';
import { gstinOf, paidBy, phoneNumber } from '../people.ts';
import type { Sample } from '../sample.ts';

const PARTIES = ['Bright Step Shoe Mart', 'New Kadam Footwear', 'Lucky Sole Stores', 'Hill Road Chappal House'];
/** What is bought by the carton, and how many pairs of each size. */
const IN_BULK = { 'RM-401': 70, 'RM-402': 60, 'RM-410': 60 };
const ODD_LOT = 'RM-420';
const SET = { name: 'Trade set of 8', sizes: MEN, pairs: [1, 2, 2, 2, 1] };

type Trade = ReturnType<typeof openTrade>;

/**
 * Has to run before any other wholesale step. It returns ids and small helpers instead of records,
 * so later steps do not work from stale copies.
 */
function openTrade(shop: ShopContext, { article, suppliers }: Sample) {
  const { city, stateCode } = shop.profile;
  const agent = saveAgent(
    shop,
    saveAgentRequest.parse({ name: 'Prakash Bhatt', phone: phoneNumber(400), commissionBp: 200 }),
  );
  const parties = PARTIES.map((name, index) => {
    // The first three parties get a number if the shop has a state code, and the fourth has none.
    // Serials 11 to 13 keep clear of the suppliers' 1 to 3 in people.ts.
    const gstin = stateCode && index < 3 ? gstinOf(stateCode, 11 + index) : null;
    const terms = { creditDays: 15, creditLimit: 1_50_000_00, rateBasis: 'WSP', agentId: index < 2 ? agent.id : null };
    // The agent has phone serial 400 and the parties 401 to 404, apart from the customers and
    // suppliers in people.ts.
    const party = { name, phone: phoneNumber(401 + index), city, stateCode, gstin, ...terms };
    return saveParty(shop, savePartyRequest.parse(party)).id;
  });
  // Set ratios are a list the owner shares with the sample, so an active one with the same sizes
  // and pairs is reused. Arrays compare by identity, hence the comparison as strings.
  const ratio =
    setRatios
      .list(shop)
      .find(({ sizes, pairs, active }) => active && String([sizes, pairs]) === String([MEN, SET.pairs])) ??
    saveSetRatio(shop, saveSetRatioRequest.parse(SET));
  // The odd lot gets the ratio too, though it is not part of the purchase below.
  for (const no of [...Object.keys(IN_BULK), ODD_LOT]) updateArticle(shop, article(no).id, { setRatioId: ratio.id });

  // Bought at cost, with the same number of pairs in each size. The eight bills of planBills use
  // 12 sets, at most 24 pairs of a size, well within the 60 or 70 bought.
  const lines = Object.entries(IN_BULK).map(([no, each]) => ({ ...runOf(article(no), each), rate: article(no).cost }));
  const paid = { supplierId: suppliers.local, billNo: 'B-2101', payments: paidBy('BANK', 1_50_000_00) };
  postPurchase(shop, savePurchaseRequest.parse({ id: randomUUID(), ...paid, lines }));

  const setOf = (no: string) => ({
    articleId: article(no).id,
    colour: runOf(article(no), 1).colour,
    setRatioId: ratio.id,
  });
  return {
    agentId: agent.id,
    // The index wraps round, so with four parties index 4 is the first party again.
    party: (index: number) => made(parties[index % parties.length]),
    setOf,
    /** So many sets of each of the articles. */
    goods: (sets: number, articleNos = Object.keys(IN_BULK)): WholesaleBillRequest['lines'] =>
      articleNos.map((no) => ({ type: 'SET', ...setOf(no), sets })),
  };
}

function planBills({ on }: Sample, { party, goods }: Trade): void {
  // Bills go to the parties in turn and alternate between one and two sets of each article.
  for (const [index, daysAgo] of [27, 24, 21, 18, 13, 9, 5, 0].entries())
    on(daysAgo, 12, (shop) => {
      const customerId = party(index);
      const transport = { transporter: 'Blue Hill Roadways', lrNo: String(7310 + index * 13), cartons: 2 };
      const bill = { id: randomUUID(), customerId, lines: goods(1 + (index % 2)), transport };
      // The total is kept for a receipt ten days later, so the bill of 27 days ago is paid 17 days
      // ago. Bills from the last ten days stay unpaid, as do those of party 2.
      const { total } = postWholesaleBill(shop, bill).invoice;
      // One party is slow to pay.
      if (daysAgo > 10 && customerId !== party(2))
        on(daysAgo - 10, 15, (later) =>
          postReceipt(later, { id: randomUUID(), customerId, date: later.today, payments: paidBy('BANK', total) }),
        );
    });
}

function planOrdersAndChallans({ on }: Sample, { party, goods }: Trade): void {
  const order = (shop: ShopContext, customerId: string, sets: number) =>
    postOrder(shop, { id: randomUUID(), customerId, lines: goods(sets), expectedDate: addDays(shop.today, 5) }).order;
  // This order is dispatched four days after it was taken; the one from 2 days ago stays open.
  on(12, 11, (shop) => {
    const { id } = order(shop, party(0), 1);
    on(8, 12, (later) => dispatchOrder(later, id, { id: randomUUID() }));
  });
  on(2, 11, (shop) => order(shop, party(1), 2));

  const challan = (shop: ShopContext, kind: 'DELIVERY' | 'APPROVAL') =>
    postChallan(shop, { id: randomUUID(), customerId: party(3), kind, lines: goods(1, ['RM-410']) }).challan;
  // The delivery challan is billed two days later, while the approval challan below is left
  // unbilled.
  on(16, 14, (shop) => {
    const { id } = challan(shop, 'DELIVERY');
    on(14, 11, (later) => billChallan(later, id, { id: randomUUID() }));
  });
  on(4, 14, (shop) => challan(shop, 'APPROVAL'));
}

function planMoney({ on }: Sample, { party, agentId }: Trade): void {
  // The cheque's date counts from the day it is taken in, not from today.
  const cheque = (shop: ShopContext, customerId: string, chequeNo: string, inDays: number) => {
    const leaf = { chequeNo, bank: 'Town Co-operative Bank', chequeDate: addDays(shop.today, inDays) };
    return addCheque(shop, { id: randomUUID(), customerId, amount: 5000_00, ...leaf });
  };
  on(11, 16, (shop) => {
    const { id } = cheque(shop, party(2), '004211', 0);
    on(10, 11, (later) => depositCheque(later, id, later.today));
    on(8, 11, (later) => clearCheque(later, id, later.today));
  });
  // Taken 3 days ago and dated 7 days ahead, this cheque falls due 4 days from today, so it is
  // neither deposited nor cleared.
  on(3, 16, (shop) => cheque(shop, party(1), '118406', 7));
  on(6, 17, (shop) =>
    payAgent(shop, agentId, { id: randomUUID(), date: shop.today, payments: paidBy('CASH', 300_00) }),
  );
}

export function planWholesale(sample: Sample): void {
  const { on, article } = sample;
  // Steps planned from in here must lie nearer to today than MONTH, as they use what this step
  // creates.
  on(MONTH, 11, (shop) => {
    const trade = openTrade(shop, sample);
    setOpeningBalance(shop, trade.party(2), { amount: 12_500_00 });
    // The discount covers the whole brand of RM-401, not just that article.
    const rates = [{ scope: 'BRAND', refId: article('RM-401').brandId, discountBp: 300 }];
    setPartyRates(shop, trade.party(0), partyRatesRequest.parse({ rates }).rates);
    for (const plan of [planBills, planOrdersAndChallans, planMoney]) plan(sample, trade);

    on(1, 11, (later) => makeCartons(later, { id: randomUUID(), ...trade.setOf('RM-402'), sets: 2, count: 3 }));
    on(1, 12, (later) => makeLot(later, { articleId: article(ODD_LOT).id, colour: 'Black', rate: 480_00 }));
  });
}
