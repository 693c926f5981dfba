/*
 * Builds the wholesale reports, each from stored records at the moment it is asked for; nothing is
 * kept between calls. The sales reports start from the standing wholesale bills of a period,
 * picked by one shared filter, and most of them read each bill in full before grouping it by
 * party, agent or pack. The reports of dues and open orders take no period and show the present
 * state. Profit is worked out apart from sales: the taxable value less cost, less the profit on
 * lines that came back. Amounts and pairs are summed here, while dues, stock and commission come
 * from their own modules.
 */
import type { Period } from '@mirvo/domain/api/wholesale/parties.ts';
import type { WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { roundHalfAway, shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_ORDER_STATUSES, REPORT_PACKS } from '@mirvo/domain/wholesale.ts';
import { withBrands } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNoteLines } from '#exchange/records.ts';
import { brands } from '#masters/records.ts';
import { profitOn, sumField, withCosts } from '#sales/figures.ts';
import { invoiceLines, invoices, type StoredInvoice } from '#sales/records.ts';
import { commissionEntries, commissionIn } from './agents.ts';
import { getBill, goodsValue, type Bill } from './billViews.ts';
import { bySize, valueOf } from './goods.ts';
import { orderLines } from './orders.ts';
import { findOrders, orderRow } from './orderViews.ts';
import { findParties } from './parties.ts';
import { duesTotals, partyAccount, partyRows } from './partyViews.ts';
import { stockReader } from './rates.ts';
import { agents } from './records.ts';

// Sales here are the bills of the period that stand, as they were billed: returns show in the dues and the profit only.

const soldIn = (date: Period) => ({ kind: 'WHOLESALE', status: 'ACTIVE', date }) as const;

/**
 * The list gives only the ids in date order, and getBill then reads each bill whole. That order
 * carries through to the dispatch register, which does no sorting of its own.
 */
const billsOf = (shop: ShopContext, period: Period): Bill[] =>
  invoices.list(shop, { where: soldIn(period), orderBy: 'date' }).map(({ id }) => getBill(shop, id));

/**
 * Shared by the party and agent reports, which spread it into their rows. An empty list gives
 * zeros, so a row without bills needs no special case.
 */
const salesOf = (bills: Bill[]) => ({
  bills: bills.length,
  total: sumOf(bills, ({ invoice }) => invoice.total),
  pairs: sumOf(bills, ({ invoice }) => invoice.pairs),
  taxable: sumOf(bills, ({ invoice }) => goodsValue(invoice)),
});

/** A bill tells its cost only if that of all its pairs was known. */
const costOf = (shop: ShopContext, { id: invoiceId, cost }: StoredInvoice): number =>
  cost || sumField(withCosts(shop, invoiceLines.list(shop, { where: { invoiceId } })), 'cost');

/** What came back of these bills, whenever that was, and so earned nothing. */
const returnsOn = (shop: ShopContext, invoiceIds: string[]) =>
  withCosts(shop, creditNoteLines.list(shop, { where: { invoiceId: { in: invoiceIds }, status: 'ACTIVE' } }));

/**
 * Starts from the parties and not from the bills, so a party that bought nothing in the period
 * still gets a row while it has dues.
 */
export function partySales(shop: ShopContext, period: Period): WholesaleReports['party-sales'] {
  const billsByParty = Map.groupBy(billsOf(shop, period), ({ invoice }) => invoice.customerId);
  const rows = partyRows(shop).map(({ id, name, city, outstanding, overdue, agentName }) => {
    const bills = billsByParty.get(id) ?? [];
    const sales = salesOf(bills);
    const gst = sumOf(bills, ({ invoice }) => invoice.gst);
    // The profit that the returned lines had carried, looked up by bill. A return made after the
    // period still lowers the profit of the period in which the goods were billed.
    const lost = profitOn(
      returnsOn(
        shop,
        bills.map((bill) => bill.id),
      ),
    );
    // With goods of 1000, a cost of 700 and returned lines that had carried 90, the profit is 210.
    // A bill whose stored cost is 0 or absent takes the sum of its lines' costs instead.
    const profit = sales.taxable - sumOf(bills, ({ invoice }) => costOf(shop, invoice)) - lost;
    return { customerId: id, party: name, city, ...sales, gst, profit, outstanding, overdue, agentName };
  });
  // The test is for not zero rather than above zero, so a party with money in its favour stays in
  // the report too.
  return { rows: rows.filter((row) => row.bills > 0 || row.outstanding !== 0).sort((a, b) => b.total - a.total) };
}

export function outstandingReport(shop: ShopContext): WholesaleReports['outstanding'] {
  const rows = findParties(shop)
    .map((party) => {
      // The ageing is the one the party's own account shows, so the report and that page cannot
      // disagree on how dues are split.
      const { ageing, agent } = partyAccount(shop, party);
      return { id: party.id, name: party.name, city: party.city, ageing, agentName: agent?.name ?? null };
    })
    .filter((row) => row.ageing.total !== 0)
    .sort((a, b) => b.ageing.overdue - a.ageing.overdue || b.ageing.total - a.ageing.total);
  // The totals run over the filtered rows. A field's name has to be the same in the ageing and in
  // the totals, because one key reads both.
  const sum = (field: keyof WholesaleReports['outstanding']['totals']) => sumOf(rows, (row) => row.ageing[field]);
  return {
    rows,
    totals: {
      total: sum('total'),
      notDue: sum('notDue'),
      d0_30: sum('d0_30'),
      d31_60: sum('d31_60'),
      d61_90: sum('d61_90'),
      d90plus: sum('d90plus'),
      onAccount: sum('onAccount'),
    },
  };
}

/**
 * Sales go by the agent on the bill, dues by the agent on the party. After a party changes its
 * agent, its old bills can therefore stand in one row and its dues in another.
 */
export function agentSales(shop: ShopContext, period: Period): WholesaleReports['agent-sales'] {
  const billsByAgent = Map.groupBy(billsOf(shop, period), (bill) => bill.agentId);
  const partiesByAgent = Map.groupBy(partyRows(shop), (party) => party.agentId);
  // The added row with a null id gathers bills and parties without an agent. Map keys compare by
  // identity, so null finds just the group whose key is null.
  const rows = [...agents.list(shop), { id: null, name: null }].map(({ id, name }) => {
    const bills = billsByAgent.get(id) ?? [];
    // Nobody earns commission on the row without an agent, so its entries are empty. For the
    // others, both end days of the period count.
    const entries = id ? commissionEntries(shop, id) : [];
    return {
      agentId: id,
      agent: name,
      ...salesOf(bills),
      partiesBilled: new Set(bills.map(({ invoice }) => invoice.customerId)).size,
      commission: commissionIn(entries.filter(({ date }) => date >= period.from && date <= period.to)).earned,
      ...duesTotals(partiesByAgent.get(id) ?? []),
    };
  });
  return { rows: rows.filter((row) => row.bills > 0 || row.outstanding !== 0).sort((a, b) => b.total - a.total) };
}

/**
 * One row for each bill, with or without transport details. The carton count from the transport
 * details wins, even when it is 0, and the packing's count is used if there is none. An LR is
 * pending only once a transporter is named and no number is entered.
 */
export function dispatchRegister(shop: ShopContext, period: Period): WholesaleReports['dispatch-register'] {
  return {
    rows: billsOf(shop, period).map(({ invoice, transport, packing }) => ({
      ...(transport &&
        pick(transport, ['transporter', 'lrNo', 'lrDate', 'freight', 'freightAmount', 'vehicleNo', 'destination'])),
      invoiceId: invoice.id,
      number: invoice.number,
      date: invoice.date,
      total: invoice.total,
      party: invoice.customer?.name ?? '',
      city: invoice.customer?.city ?? null,
      pairs: packing.pairs,
      cartons: transport?.cartons ?? packing.cartons,
      lrPending: Boolean(transport?.transporter) && !transport?.lrNo,
    })),
  };
}

export function pendingOrders(shop: ShopContext): WholesaleReports['pending-orders'] {
  const open = findOrders(shop, { status: OPEN_ORDER_STATUSES }).reverse();
  // Lines with nothing left to send are dropped here, though their order still appears in the list
  // of orders below.
  const lines = open.flatMap(orderLines).filter((line) => line.open > 0);
  const stockOf = stockReader(shop);
  const sumsOf = (parts: { pending: number; shortfall: number }[]) => ({
    pending: sumOf(parts, (part) => part.pending),
    shortfall: sumOf(parts, (part) => part.shortfall),
  });
  // Lines of different orders fall together when article and colour agree. The sizes are then
  // summed up into the colour's row, and the rows into the totals.
  const rows = groupsOf(lines, (line) => `${line.articleId} ${line.colour}`).map(
    ([{ articleId, articleNo, name, colour }, ofColour]) => {
      // Demand is added up over all orders before stock is taken off. Two orders of 6 against a
      // stock of 8 give a shortfall of 4, while each order alone would show none. The floor at 0
      // keeps a surplus in one size from hiding a lack in another.
      const sizes = groupsOf(ofColour.toSorted(bySize), (line) => line.size).map(([{ size, variantId }, same]) => {
        const pending = sumOf(same, (line) => line.open);
        return { size, pending, shortfall: Math.max(0, pending - stockOf(variantId)) };
      });
      return { articleId, articleNo, name, colour, sizes, ...sumsOf(sizes) };
    },
  );
  const orders = open.map((order) => {
    const { id, number, date, expectedDate, late, pairs, pendingPairs, customer } = orderRow(shop, order);
    return { id, number, date, expectedDate, late, pairs, pending: pendingPairs, party: customer.name };
  });
  return { rows, totals: sumsOf(rows), orders };
}

/**
 * Works from invoice lines directly, without reading whole bills, so the same filter of kind,
 * status and date is applied to the lines.
 */
export function topArticles(shop: ShopContext, period: Period): WholesaleReports['top-articles'] {
  const lines = withCosts(shop, withBrands(shop, invoiceLines.list(shop, { where: soldIn(period) })));
  const invoiceIds = [...new Set(lines.map((line) => line.invoiceId))];
  // Returns are fetched once for all the bills and then split by article, which spares a query for
  // each row.
  const returned = Map.groupBy(returnsOn(shop, invoiceIds), (line) => line.articleId);
  const rows = groupsOf(lines, (line) => line.articleId).map(([line, same]) => {
    const { articleId, brandId } = line;
    const pairs = pairsIn(same);
    const taxable = sumOf(same, (line) => line.taxable);
    // Names come from the article's present record; the billed line supplies them if that record
    // is not found.
    return {
      articleId,
      ...pick(articles.find(shop, articleId) ?? line, ['articleNo', 'name']),
      brand: brands.find(shop, brandId)?.name ?? null,
      pairs,
      taxable,
      parties: new Set(same.map((line) => line.customerId)).size,
      avgRate: roundHalfAway(taxable / pairs),
      profit: profitOn(same) - profitOn(returned.get(articleId) ?? []),
    };
  });
  return { rows: rows.sort((a, b) => b.pairs - a.pairs) };
}

export function setLooseMix(shop: ShopContext, period: Period): WholesaleReports['set-loose-mix'] {
  const items = billsOf(shop, period).flatMap(({ id, goods }) => goods.items.map((item) => ({ ...item, billId: id })));
  const totals = { pairs: pairsIn(items), taxable: valueOf(items) };
  // Packs come out in the order of REPORT_PACKS, and one without items gets no row. A bill with
  // several packs counts once in each of their rows, so the bill counts can add up to more than
  // the number of bills.
  const rows = REPORT_PACKS.flatMap((pack) => {
    const packed = items.filter((item) => item.pack === pack);
    if (packed.length === 0) return [];
    const pairs = pairsIn(packed);
    const bills = new Set(packed.map((item) => item.billId)).size;
    return { pack, pairs, shareBp: shareBp(pairs, totals.pairs), taxable: valueOf(packed), bills };
  });
  return { rows, totals };
}
