import type { Location } from '@mirvo/domain/api/masters.ts';
import type { StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import type { TransferSuggestion, TransferSuggestions } from '@mirvo/domain/api/transfers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { articles, type StoredArticle, type StoredVariant } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { locations } from '#masters/records.ts';
import { activeVariantsByArticle, titleOf } from '#stock/holdings.ts';
import { netSales } from '#stock/netSales.ts';
import { pairsInTransit } from './transfers.ts';

const SALES_DAYS = 30;

interface Place {
  location: Location;
  stock: Map<string, number>;
  sold: Map<string, number>;
  coming: Map<string, number>;
}

function placesOf(shop: ShopContext): Place[] {
  const inTransit = pairsInTransit(shop);
  return locations.list(shop, { where: { active: true }, orderBy: '-isDefault' }).map((location) => ({
    location,
    stock: new Map(
      stockLevels.list(shop, { where: { locationId: location.id } }).map((level) => [level.variantId, level.GOOD]),
    ),
    sold: netSales(shop, 'variantId', { locationId: location.id, date: { from: addDays(shop.today, -SALES_DAYS) } }),
    coming: new Map(
      inTransit.filter((pair) => pair.toLocationId === location.id).map((pair) => [pair.variantId, pair.qty]),
    ),
  }));
}

/** A place should hold what it sold lately and, unless it is a mere store, the article's model stock. */
function movesOfSize(places: readonly Place[], article: StoredArticle, { id, size }: StoredVariant) {
  const positions = places.map(({ location, stock, sold, coming }) => {
    const model = location.isDefault || location.kind !== 'GODOWN' ? article.modelStock?.[size] : undefined;
    const least = Math.max(sold.get(id) ?? 0, model?.min ?? 0);
    const most = Math.max(least, model?.max ?? 0);
    const qty = stock.get(id) ?? 0;
    const expected = Math.max(0, qty) + (coming.get(id) ?? 0);
    return { location, qty, spare: qty - most, short: expected < least ? most - expected : 0 };
  });
  const moves = [];
  for (const to of positions)
    for (const from of positions.toSorted((a, b) => b.spare - a.spare)) {
      const qty = Math.min(to.short, from.spare);
      if (qty <= 0) continue;
      to.short -= qty;
      from.spare -= qty;
      moves.push({
        from: from.location,
        to: to.location,
        detail: { size, sizeSort: article.sizes.indexOf(size), qty, fromQty: from.qty, toQty: to.qty },
      });
    }
  return moves;
}

export function suggestTransfers(shop: ShopContext, filter: StockAlertsQuery): TransferSuggestions {
  const places = placesOf(shop);
  const made = activeVariantsByArticle(shop);
  const suggestions = new Map<string, TransferSuggestion>();
  for (const article of articles.list(shop, { where: filter, orderBy: 'articleNo' }))
    for (const variant of made.get(article.id) ?? [])
      for (const { from, to, detail } of movesOfSize(places, article, variant)) {
        const key = [from.id, to.id, article.id, variant.colour].join('|');
        const suggestion = suggestions.get(key) ?? {
          ...titleOf(article),
          colour: variant.colour,
          fromLocationId: from.id,
          toLocationId: to.id,
          fromName: from.name,
          toName: to.name,
          pairs: 0,
          sizes: {},
          detail: [],
        };
        suggestion.pairs += detail.qty;
        suggestion.sizes[detail.size] = detail.qty;
        suggestion.detail.push(detail);
        suggestions.set(key, suggestion);
      }
  return { suggestions: [...suggestions.values()], days: SALES_DAYS };
}
