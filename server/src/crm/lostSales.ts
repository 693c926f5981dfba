/*
 * Lists and sums up the sales a shop lost, and finds the customers whose wanted shoe has arrived
 * since they asked. `openRequests` is the core of the second part: it pairs each open request with
 * the stock that came in after it, and both the list and the count are built on its result.
 * `settleLostSale` moves a request out of OPEN, which takes it off that list.
 */
import type { LostSaleListQuery, LostSaleSummary, SizeBackEntry } from '@mirvo/domain/api/lostSales.ts';
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { LostSale } from '@mirvo/domain/api/sales.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { SHOWN_ARTICLES } from '@mirvo/domain/lostSales.ts';
import { comparable } from '@mirvo/domain/text.ts';
import { articles, variants } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { brands, categories } from '#masters/records.ts';
import { lostSales, type StoredLostSale } from '#sales/records.ts';
import { wantedStock } from './wantedStock.ts';

export function listLostSales(shop: ShopContext, { from, to, status, reason }: LostSaleListQuery): StoredLostSale[] {
  // Only somebody who asked to be told has a status to speak of.
  const wantsAlert = status ? true : undefined;
  return lostSales.list(shop, { where: { date: { from, to }, status, wantsAlert, reason }, newestFirst: true });
}

/** The records that have a key, grouped by it, the largest group first. */
function tally<Key extends string>(records: readonly LostSale[], keyOf: (record: LostSale) => Key | null | undefined) {
  // Records with a null, undefined or empty key are left out, so the counts of a tally can add up
  // to less than the total. Groups of equal size keep the order in which they first appeared.
  return [...Map.groupBy(records, keyOf)]
    .flatMap(([key, group]) => (key ? { key, group, count: group.length } : []))
    .toSorted((a, b) => b.count - a.count);
}

export function lostSaleSummary(shop: ShopContext, { from, to }: LostSaleListQuery): LostSaleSummary {
  // Takes just the period from the query; a status or reason given with it does not narrow the
  // summary.
  const asked = listLostSales(shop, { from, to });
  return {
    total: asked.length,
    bySize: tally(asked, (lost) => lost.size).map(({ key, count }) => ({ size: key, count })),
    byReason: tally(asked, (lost) => lost.reason).map(({ key, count }) => ({ reason: key, count })),
    byArticle: tally(asked, (lost) => lost.articleId ?? comparable(lost.articleText ?? '')).map(({ group, count }) => {
      // A group shares an article id or, without one, the same comparable text. Its first record
      // is the newest, as the list comes newest first, and supplies the wording when no article is
      // found.
      const article = articles.find(shop, group[0]?.articleId);
      return {
        articleNo: article?.articleNo ?? group[0]?.articleNo ?? null,
        articleText: article?.name ?? group[0]?.articleText ?? null,
        count,
        sizes: Object.fromEntries(tally(group, (lost) => lost.size).map((size) => [size.key, size.count])),
      };
    }),
    byCategory: tally(asked, (lost) => lost.categoryId).map(({ key, count }) => ({
      categoryId: key,
      name: categories.find(shop, key)?.name ?? null,
      count,
    })),
    byBrand: tally(asked, (lost) => lost.brandId).map(({ key, count }) => ({
      name: brands.find(shop, key)?.name ?? null,
      count,
    })),
  };
}

function sizeBackMessage(shop: ShopContext, lost: StoredLostSale): MessageSendRequest {
  // The most exact description wins: the article, then the customer's own words, then the brand,
  // then the category.
  const what =
    articles.find(shop, lost.articleId)?.name ??
    lost.articleText ??
    brands.find(shop, lost.brandId)?.name ??
    categories.find(shop, lost.categoryId)?.name;
  return {
    template: 'SIZE_BACK',
    params: {
      name: lost.customerName ?? '',
      item: [what, lost.colour].filter(Boolean).join(' · '),
      size: shownSize(lost.size),
    },
    refType: 'lostSale',
    refId: lost.id,
    ...(lost.customerId ? { customerId: lost.customerId } : { to: lost.customerPhone }),
  };
}

/** Those still to be told, and what has come in since. What was there, say in another colour, is not what they wait for. */
function openRequests(shop: ShopContext) {
  const open = listLostSales(shop, { status: 'OPEN' });
  // A bare date sorts before a timestamp that begins with it, so for a record without `createdAt`
  // the arrivals of that whole day count as later.
  const askedAt = (lost: StoredLostSale) => lost.createdAt ?? lost.date;
  const [first] = open.map(askedAt).toSorted();
  if (!first) return [];
  // The earliest request bounds one query for all of them. Each request is still compared with its
  // own time further down, since an arrival after the first may precede the others.
  const arrivals = { qty: { above: 0 }, createdAt: { above: first } };
  const lastIn = new Map(
    stockMoves.lastBy(shop, 'createdAt', ['variantId'], { where: arrivals }).map((move) => [move.variantId, move.last]),
  );
  /** Whoever missed a colour, without a word of which, wants none that was there. */
  function isRefused(lost: StoredLostSale, variantId: string): boolean {
    if (lost.reason !== 'NO_COLOUR' || lost.colour) return false;
    const { articleId, colour } = variants.get(shop, variantId);
    // With a size the exact variant is looked up; without one, the colour in any size of the
    // article.
    const seen = lost.size ? { variantId } : { articleId, colour };
    // Adding up the moves until the request gives the stock of that moment. Moves of +3 and -1
    // leave 2, so the colour was there and was not wanted; +3 and -3 leave 0, so it may be
    // offered.
    return stockMoves.sum(shop, 'qty', { where: { ...seen, bucket: 'GOOD', createdAt: { to: askedAt(lost) } } }) > 0;
  }
  const stock = wantedStock(shop);
  return open.map((lost) => ({
    lost,
    back: stock(lost).filter(
      ({ variantId }) => (lastIn.get(variantId) ?? '') > askedAt(lost) && !isRefused(lost, variantId),
    ),
  }));
}

export function sizesBack(shop: ShopContext): SizeBackEntry[] {
  return openRequests(shop).flatMap(({ lost, back }) => {
    // Copied into an array because it is gone through twice below.
    const found = [...back];
    const inStock = sumOf(found, ({ qty }) => qty);
    // Keeps one article more than SHOWN_ARTICLES, so that a list with further articles can be told
    // from one that just fills the space.
    const articleIds = [...new Set(found.map(({ articleId }) => articleId))].slice(0, SHOWN_ARTICLES + 1);
    const cameIn = articleIds.map((id) => pick(articles.get(shop, id), ['articleNo', 'name']));
    return inStock > 0 ? { ...lost, inStock, cameIn, messageParams: sizeBackMessage(shop, lost) } : [];
  });
}

/**
 * Needs no quantities or messages, so it stops at the first match of each request.
 */
export const countSizesBack = (shop: ShopContext): number =>
  openRequests(shop).filter(({ back }) => back.some(() => true)).length;

export function settleLostSale(shop: ShopContext, id: string, to: 'INFORMED' | 'CLOSED'): LostSale {
  const { status: from } = lostSales.get(shop, id);
  // CLOSED is final, even for closing again. An INFORMED request can still be closed.
  if (from === 'CLOSED') throw refusal('LOST_SALE_CLOSED');
  // Setting the status it already has leaves no audit entry.
  if (from !== to) audit(shop, 'LOST_SALE_STATUS', { from, to }, { entity: 'lostSale', entityId: id });
  return lostSales.update(shop, id, { status: to });
}
