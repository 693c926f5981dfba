/*
 * Plans the stock side of the sample month: filled shelves, goods that no longer sell, a godown
 * with two transfers, a size curve, printed labels, pairs set apart, stock counts and a price
 * change. planStock is the way in; it and its helpers hand steps to the diary with the number of
 * days ago on which each belongs. Shelves are filled before the steps that draw on them. An id
 * made by one step, such as a transfer's or a count's, is used inside that step or in one planned
 * from it.
 */
import { randomUUID } from 'node:crypto';
import { stockAdjustment } from '@mirvo/domain/api/articles.ts';
import { saveLocationRequest } from '@mirvo/domain/api/masters.ts';
import { rebucketRequest } from '@mirvo/domain/api/stock.ts';
import { startAuditRequest } from '@mirvo/domain/api/stockAudits.ts';
import { receiveTransferRequest, transferRequest } from '@mirvo/domain/api/transfers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { changeMrp } from '#articles/saveArticle.ts';
import { setStock } from '#articles/setStock.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { recordPrintedJob } from '#labels/jobs.ts';
import { defaultLocation, locations } from '#masters/records.ts';
import { saveLocation } from '#masters/saveMaster.ts';
import { rebucket } from '#stock/buckets.ts';
import { finishAudit, startAudit } from '#stockAudits/lifecycle.ts';
import { typeCounts } from '#stockAudits/scans.ts';
import { moveToClearance } from '#stockops/deadStock.ts';
import { applyCurve, saveCurve } from '#stockops/modelStock.ts';
import { saveSeason } from '#stockops/seasons.ts';
import { receiveTransfer, sendTransfer } from '#transfers/transfers.ts';
import { OLD_SEASON, onShelf, plentiful, runOf, type SampleArticle } from '../articles.ts';
import { MONTH } from '../diary.ts';
import { made } from '../dice.ts';
import type { Sample } from '../sample.ts';

const GODOWN = 'Back godown';

function fillShelves(shop: ShopContext, articles: SampleArticle[], locationId?: string): void {
  // Takes every size of every article to its full quantity in one adjustment, so the articles
  // passed must have their pairs.
  const cells = articles.flatMap(({ pairs }) => pairs.map(({ variantId, full }) => ({ variantId, qty: full })));
  setStock(shop, stockAdjustment.parse({ reason: 'OPENING', locationId, cells }));
}

function planDeadStock({ on, articles, article }: Sample): void {
  const unsold = articles.filter(({ demand }) => demand === 0);
  // Each unsold article comes in 45 days before the one ahead of it: 70, 115, 160 and 205 days
  // ago. A fifth would land on 250, before the 240 days ago at which sample.ts sets up the
  // articles.
  for (const [index, old] of unsold.entries())
    on(70 + index * 45, 11, (shop) => {
      fillShelves(shop, [old]);
      // What no longer sells is what was left when its best size had gone.
      const cells = [{ variantId: made(old.pairs[2]).variantId, qty: 0 }];
      setStock(shop, stockAdjustment.parse({ reason: 'OPENING', cells }));
    });
  on(MONTH, 10, (shop) => {
    // Both dates count back from the day of this step, not from today, so the season is already
    // over when it is saved.
    const dates = { startDate: addDays(shop.today, -180), endDate: addDays(shop.today, -20) };
    saveSeason(shop, { name: OLD_SEASON, ...dates, active: true });
  });
  on(9, 11, (shop) => moveToClearance(shop, { items: [{ articleId: article('NL-320').id, clearancePrice: 1199_00 }] }));
}

function planGodown({ on, article }: Sample): void {
  on(MONTH + 1, 12, (opening) => {
    // The owner may already have a location of this name, which is then used instead of adding a
    // second one.
    const godown =
      locations.first(opening, { where: { name: { sameText: GODOWN } } }) ??
      saveLocation(opening, saveLocationRequest.parse({ name: GODOWN }));
    const toLocationId = defaultLocation(opening).id;
    // Goods cannot usefully move from a location to itself, and an inactive godown is left alone.
    // Returning here also skips both transfers, since they are planned further down.
    if (!godown.active || godown.id === toLocationId) return;
    const [flats, walkers] = [article('NL-301'), article('ZP-202')];
    fillShelves(opening, [flats, walkers], godown.id);
    const send = (shop: ShopContext, goods: SampleArticle) => {
      const request = { id: randomUUID(), fromLocationId: godown.id, toLocationId, lines: [runOf(goods, 2)] };
      return sendTransfer(shop, transferRequest.parse({ ...request, cartons: 1, carrier: 'Own tempo' })).transfer;
    };
    // This transfer is sent and received in one step, while the one below is only sent, so today's
    // sample still has goods on their way.
    on(13, 11, (shop) => receiveTransfer(shop, send(shop, flats).id, receiveTransferRequest.parse({})));
    on(0, 11, (shop) => send(shop, walkers));
  });
}

/** Counts an article. Its best-stocked size turns out a pair short. */
function count(shop: ShopContext, counted: SampleArticle): string {
  const scope = { kind: 'ARTICLES', articleIds: [counted.id] };
  const { id } = startAudit(shop, startAuditRequest.parse({ id: randomUUID(), scope })).audit;
  // The comparison below is by identity, so plentiful has to return one of the objects in
  // counted.pairs. With 12 on the shelf that size is typed in as 11, and the others as they stand.
  const short = plentiful(shop, counted);
  const cells = counted.pairs.map((pair) => ({
    variantId: pair.variantId,
    qty: onShelf(shop, pair) - (pair === short ? 1 : 0),
  }));
  typeCounts(shop, id, { cells });
  return id;
}

export function planStock(sample: Sample): void {
  const { on, articles, article } = sample;
  // The articles left out here, those with a demand of 0, get their shelves in planDeadStock
  // instead.
  const selling = articles.filter(({ demand }) => demand > 0);
  on(MONTH + 1, 11, (shop) => fillShelves(shop, selling));
  planDeadStock(sample);
  planGodown(sample);

  on(MONTH, 10, (shop) => {
    const { brandId, categoryId } = article('ZP-201');
    const shares = { 6: 1, 7: 2, 8: 3, 9: 2, 10: 1 };
    const curve = saveCurve(shop, { name: 'Men’s sports', brandId, categoryId, shares });
    // The article may hold null for either field, which is turned into undefined for the target.
    const target = { brandId: brandId ?? undefined, categoryId: categoryId ?? undefined };
    applyCurve(shop, { ...target, curveId: curve.id, totalMax: 30, minBp: 6000, preview: false });

    const items = article('NL-301').pairs.map(({ articleId, variantId }) => ({ articleId, variantId, copies: 2 }));
    const job = { kind: 'ARTICLE', size: '50x25', up: 1, mode: 'A4' } as const;
    // The total has to agree with the copies per item above: five sizes at 2 copies make 10
    // labels.
    recordPrintedJob(shop, { ...job, id: randomUUID(), labels: items.length * 2, items });
  });

  const keptApart = [
    ['DR-102', 'SECONDS', 'DISPLAY_WORN'],
    ['NL-310', 'DAMAGED', 'DEFECT'],
  ] as const;
  for (const [no, to, reason] of keptApart)
    on(16, 12, (shop) => {
      // The size is picked when the step runs, so it goes by the stock of that day.
      const { variantId } = plentiful(shop, article(no));
      rebucket(shop, rebucketRequest.parse({ id: randomUUID(), variantId, qty: 1, from: 'GOOD', to, reason }));
    });

  // The argument runs first, so the count is opened and typed in before it is finished. The count
  // planned next is never finished here and stays open.
  on(11, 10, (shop) => finishAudit(shop, count(shop, article('DR-110')), 'KEEP'));
  on(0, 12, (shop) => count(shop, article('DR-140')));
  on(2, 11, (shop) => changeMrp(shop, article('DR-120').id, { mrp: 3699_00, sizeMrp: null, keepOldSticker: true }));
}
