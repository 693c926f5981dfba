/*
 * Turns stored challans into what the screens show: a row for lists, a full view of one challan,
 * and a summary of the goods lying with parties. Nothing is saved here; open pairs and values are
 * worked out on each call from the lines that `challanLines` gives. The row's figures feed both
 * the full view and the summary by party, so the three agree.
 */
import type { ChallanRow, ChallanView, OutsideGoods, WholesaleChallan } from '@mirvo/domain/api/wholesale/documents.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_CHALLAN_STATUSES, type ChallanKind, type ChallanStatus } from '@mirvo/domain/wholesale.ts';
import { pick } from '#core/answers.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { challanLines } from './challans.ts';
import { billedPicks, billsMade, partyOf, sizeLine, tally } from './documents.ts';
import { bySize, groupLines, pairsBySize, valueOf } from './goods.ts';
import { challans, type StoredChallan } from './records.ts';

function headerOf(stored: StoredChallan): WholesaleChallan {
  const { goods, returned, customerName, customer, ...challan } = stored;
  return { ...challan, customer: partyOf(customer), invoices: billsMade(stored) };
}

/**
 * The open count replaces the quantity, so the usual sums of pairs and value cover only what is
 * still outside. A line of 12 with 5 closed counts as 7, and a fully closed one drops out.
 */
const withParty = (challan: StoredChallan) =>
  challanLines(challan).flatMap((line) => (line.open > 0 ? { ...line, qty: line.open } : []));

export function challanRow(shop: ShopContext, challan: StoredChallan) {
  const outside = withParty(challan);
  return {
    ...pick(challan, ['id', 'number', 'status', 'kind', 'date']),
    customer: pick(challan.customer, ['name', 'city']),
    pairs: pairsIn(challan.goods.items),
    openPairs: pairsIn(outside),
    openValue: valueOf(outside),
    ageDays: daysBetween(challan.date, shop.today),
  } satisfies ChallanRow;
}

interface ChallanFilter {
  customerId?: string;
  kind?: ChallanKind;
  open?: boolean;
  status?: readonly ChallanStatus[];
}

/**
 * With `open` set, a given `status` is ignored.
 */
export const findChallans = (shop: ShopContext, { customerId, kind, open, status }: ChallanFilter) =>
  challans.list(shop, {
    where: { customerId, kind, status: { in: open ? OPEN_CHALLAN_STATUSES : status } },
    orderBy: '-date',
    newestFirst: true,
  });

export function challanView(shop: ShopContext, id: string): ChallanView {
  const challan = challans.get(shop, id);
  const { pairs, openPairs, openValue, ageDays } = challanRow(shop, challan);
  // Both tallies are asked by line number. A line of 12 with 7 billed and 2 returned shows 3 open.
  const billed = tally(billedPicks(challan));
  const returned = tally(challan.returned);
  return {
    challan: headerOf(challan),
    ageDays,
    lines: challanLines(challan).map((line) => ({
      ...sizeLine(line),
      open: line.open,
      billedQty: billed(line.lineNo),
      returnedQty: returned(line.lineNo),
    })),
    ...groupLines(challan.goods.items),
    totals: {
      pairs,
      value: valueOf(challan.goods.items),
      billed: pairsIn(billedPicks(challan)),
      returned: pairsIn(challan.returned),
      open: openPairs,
      openValue,
    },
    shop: shop.profile,
    language: shop.settings.invoiceLanguage,
  };
}

export function outsideGoods(shop: ShopContext, kind?: ChallanKind): OutsideGoods {
  const open = findChallans(shop, { kind, open: true });
  // The row itself carries only the party's name and city. The id is added for grouping, so that
  // two parties of the same name stay apart.
  const rows = open.map((challan) => ({ ...challanRow(shop, challan), customerId: challan.customerId }));
  // The articles are summed from lines and not from challans, so one article in one colour adds up
  // across all parties.
  const lines = open.flatMap(withParty);
  // Name and city come from the first row of each group, while the age is that of its oldest
  // challan: 10 and 25 days give 25.
  return {
    parties: groupsOf(rows, (row) => row.customerId).map(([{ customerId, customer }, same]) => ({
      customerId,
      party: customer.name,
      city: customer.city,
      pairs: sumOf(same, (row) => row.openPairs),
      value: sumOf(same, (row) => row.openValue),
      challans: same.length,
      oldestDays: Math.max(...same.map((row) => row.ageDays)),
    })),
    articles: groupsOf(lines, (line) => `${line.articleId} ${line.colour}`).map(
      ([{ articleId, articleNo, name, colour }, same]) => ({
        articleId,
        articleNo,
        name,
        colour,
        pairs: pairsIn(same),
        value: valueOf(same),
        sizes: pairsBySize(same.toSorted(bySize)),
      }),
    ),
    totals: { pairs: pairsIn(lines), value: valueOf(lines), challans: open.length },
  };
}
