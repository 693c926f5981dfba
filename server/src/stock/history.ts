import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { ARTICLE_MOVE_MEMBERS, type ArticleMove } from '@mirvo/domain/api/stock.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';

/** Putting a pair apart is two lines of the journal. Shown together, they would read as if nothing had left the good stock. */
const isPutApart = ({ refType, bucket, qty }: StockMove) => refType === 'rebucket' && bucket !== 'GOOD' && qty > 0;

/** Newest first. */
export function articleMoves(shop: ShopContext, articleId: string, from?: string): ArticleMove[] {
  articles.get(shop, articleId);
  return stockMoves
    .list(shop, { where: { articleId, date: { from } }, orderBy: '-date', newestFirst: true })
    .filter((move) => !isPutApart(move))
    .map((move) => pick(move, ARTICLE_MOVE_MEMBERS));
}
