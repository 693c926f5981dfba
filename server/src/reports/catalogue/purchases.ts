/*
 * Reports on what was bought, what went back and what is owed to suppliers. Most runners start
 * from the same list of active purchases, then either show the bills as they are or break them
 * into lines and group those by supplier, brand or article. Pairs and landed value are summed by
 * two shared helpers that both count free pairs, so averages drawn from them agree. Returns and
 * dues come from their own records.
 */
import { sumOf } from '@mirvo/domain/gst.ts';
import { totalGst } from '@mirvo/domain/taxRows.ts';
import { withBrands } from '#articles/pairs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands } from '#masters/records.ts';
import { debitNotes, purchases } from '#purchases/records.ts';
import { sumField } from '#sales/figures.ts';
import { supplierDues } from '#suppliers/dues.ts';
import { suppliers } from '#suppliers/records.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { COST, grouped, highestFirst, linkTo, rateBp, shareOf, table } from '../table.ts';

const FILTERS = ['from', 'supplierId', 'locationId'] as const;
const SUPPLIER = { supplierName: linkTo('supplier', 'supplierId') } as const;
/**
 * Marks a cost as that of a single pair, so it is not taken for a sum that can be added up.
 */
const UNIT_COST = { ...COST, each: true } as const;

/**
 * Only ACTIVE purchases count. A supplier or location the request does not name is passed on as
 * undefined.
 */
const received = (shop: ShopContext, { period, supplierId, locationId }: ReportRequest) =>
  purchases.list(shop, { where: { date: period, supplierId, locationId, status: 'ACTIVE' }, orderBy: 'date' });

/**
 * Free pairs count as received, so they also share in the average cost. A line of 10 with 2 free
 * is 12 pairs.
 */
const pairsOf = (lines: readonly { qty: number; free: number }[]) => sumOf(lines, ({ qty, free }) => qty + free);
/**
 * The landing cost is multiplied by free pairs as well, so it has to be a cost spread over all
 * pairs received. A line of 10 and 2 free at 50 is worth 600.
 */
const landedValueOf = (lines: readonly { qty: number; free: number; landingCost: number }[]) =>
  sumOf(lines, ({ qty, free, landingCost }) => (qty + free) * landingCost);

function purchaseRegister(shop: ShopContext, request: ReportRequest) {
  // GST on the bill's extra charges is held apart from that on the goods, so both are added.
  // `paidNow` covers just the payments held on the purchase itself.
  const rows = received(shop, request).map((bill) => ({
    ...bill,
    gst: totalGst(bill) + bill.chargesGst,
    charges: bill.freight + bill.otherCharges,
    paidNow: sumField(bill.payments, 'amount'),
  }));
  return table(rows, {
    date: 'date',
    number: linkTo('purchase', 'id'),
    ...SUPPLIER,
    billNo: 'text',
    pairs: 'int',
    taxable: COST,
    charges: COST,
    gst: COST,
    total: COST,
    paidNow: COST,
    returnedAmount: COST,
    consignment: 'bool',
    dueDate: 'date',
  });
}

/**
 * Works on lines, not bills, because one bill can hold several brands. The supplier is copied onto
 * each line before the bills are flattened, as it is known only on the bill.
 */
function purchasesBySupplier(shop: ShopContext, request: ReportRequest) {
  const [allBrands, allSuppliers] = [brands.byId(shop), suppliers.byId(shop)];
  const bought = received(shop, request).flatMap(({ supplierId, supplierName, lines: own }) =>
    own.map((line) => ({ ...line, supplierId, supplierName })),
  );
  // `key` decides the group and `name` what is shown. Brand rows set `supplierId` to null, so the
  // shared name column has no supplier to link to. A supplier's current name is preferred, with
  // the name on the bill as fallback.
  const lines = withBrands(shop, bought).map(({ supplierId, supplierName, ...line }) => ({
    ...line,
    ...(request.groupBy === 'brand'
      ? { key: line.brandId, name: allBrands.get(line.brandId ?? '')?.name, supplierId: null }
      : { key: supplierId, name: allSuppliers.get(supplierId)?.name ?? supplierName, supplierId }),
  }));
  const rows = grouped(
    lines,
    ({ key }) => key,
    (own, { name, supplierId }) => {
      // The average is worked out from the group's totals, which weighs each line by its pairs: 10
      // pairs at 50 and 30 at 70 give 2600 / 40 = 65, not 60. With 0 pairs, `pairs &&` returns 0
      // and skips the division.
      const [pairs, costValue] = [pairsOf(own), landedValueOf(own)];
      return {
        name,
        supplierId,
        pairs,
        taxable: sumField(own, 'taxable'),
        costValue,
        avgCost: pairs && Math.round(costValue / pairs),
      };
    },
  );
  return table(rows.toSorted(highestFirst('pairs')), {
    name: linkTo('supplier', 'supplierId'),
    pairs: 'int',
    shareBp: shareOf('pairs'),
    taxable: COST,
    costValue: COST,
    avgCost: UNIT_COST,
  });
}

/**
 * Compares each article's landing cost on a bill with the earlier cost stored on that same
 * purchase. An article spread over several lines of one bill becomes one row, while the same
 * article on two bills gives two.
 */
function landingCostChanges(shop: ShopContext, request: ReportRequest) {
  const { costJumpAlertBp } = shop.settings;
  const rows = received(shop, request)
    .flatMap(({ lines, previousCosts, ...bill }) =>
      grouped(
        lines,
        ({ articleId }) => articleId,
        (own, { articleId, articleNo, name }) => {
          const pairs = pairsOf(own);
          // An article with no earlier cost gets 0 here and is removed by the last filter, since
          // there is nothing to compare it with.
          const [cost, prevCost = 0] = [Math.round(landedValueOf(own) / pairs), previousCosts[articleId]];
          // The rate can be missing, which counts as 0 for the alert. Falls in cost stay in the
          // report but raise no alert, and a setting of 0 turns alerts off. A rate exactly at the
          // limit does not alert either.
          const changeBp = rateBp(cost - prevCost, prevCost);
          return {
            ...bill,
            articleId,
            articleNo,
            name,
            pairs,
            prevCost,
            cost,
            change: cost - prevCost,
            changeBp,
            alert: costJumpAlertBp > 0 && (changeBp ?? 0) > costJumpAlertBp,
          };
        },
      ),
    )
    .filter(({ prevCost, change }) => prevCost > 0 && change !== 0);
  // The alert count is given to `table` outright because a yes-or-no column has no sum of its own.
  return {
    ...table(
      rows,
      {
        date: 'date',
        number: linkTo('purchase', 'id'),
        ...SUPPLIER,
        articleNo: linkTo('article', 'articleId'),
        name: 'text',
        pairs: 'int',
        prevCost: UNIT_COST,
        cost: UNIT_COST,
        change: UNIT_COST,
        changeBp: 'bp',
        alert: 'bool',
      },
      { alerts: rows.filter(({ alert }) => alert).length },
    ),
    meta: { costJumpAlertBp },
  };
}

export const PURCHASE_REPORTS: ReportFamily = {
  group: 'PURCHASES',
  right: ['purchases', 'view'],
  reports: [
    { code: 'purchase-register', filters: FILTERS, run: purchaseRegister },
    { code: 'purchases-by-supplier', filters: FILTERS, groupBy: ['supplier', 'brand'], run: purchasesBySupplier },
    {
      code: 'purchase-returns',
      filters: FILTERS,
      // Returns are not limited by status, unlike purchases. GST is added up from its parts, as
      // the note's rows need it in one figure.
      run: (shop, { period, supplierId, locationId }) =>
        table(
          debitNotes
            .list(shop, { where: { date: period, supplierId, locationId }, orderBy: 'date' })
            .map((note) => ({ ...note, gst: totalGst(note) })),
          {
            date: 'date',
            number: linkTo('purchaseReturn', 'id'),
            ...SUPPLIER,
            purchaseNumber: linkTo('purchase', 'purchaseId'),
            pairs: 'int',
            taxable: COST,
            gst: COST,
            total: COST,
            reason: 'text',
            staffName: 'text',
          },
        ),
    },
    {
      code: 'supplier-ageing',
      filters: ['supplierId'],
      right: { all: ['seeCost', 'seeTotals'] },
      // Takes no period, because dues are worked out as they stand. The nested supplier is
      // flattened into the two fields that the shared supplier column reads.
      run: (shop, { supplierId }) =>
        table(
          supplierDues(shop, supplierId).rows.map(({ supplier, ...dues }) => ({
            ...dues,
            supplierId: supplier.id,
            supplierName: supplier.name,
          })),
          {
            ...SUPPLIER,
            balance: COST,
            notDue: COST,
            d1_30: COST,
            d31_60: COST,
            d61_90: COST,
            d90: COST,
            oldestDueDate: 'date',
            nextDueDate: 'date',
          },
        ),
    },
    {
      code: 'landing-cost-changes',
      filters: FILTERS,
      right: { all: ['seeCost', 'seeTotals'] },
      run: landingCostChanges,
    },
  ],
};
