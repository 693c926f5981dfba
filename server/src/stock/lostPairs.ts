import type { DateRange } from '@mirvo/domain/dates.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import { firstCostReader } from '#articles/costs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';

/** What these moves took out of the stock less what they brought, at its cost. */
export function lostPairs(shop: ShopContext, date: DateRange, types: readonly StockMoveType[]) {
  const moves = stockMoves.list(shop, { where: { date, type: { in: types } } });
  const costOf = firstCostReader(shop, [...new Set(moves.map((move) => move.articleId))]);
  return moves.map((move) => ({ date: move.date, amount: -move.qty * (move.cost ?? costOf(move.articleId)) }));
}
