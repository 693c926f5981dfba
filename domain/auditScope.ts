/*
 * Decides whether one article belongs to a stock count, by looking up the article's field that the
 * scope's kind points at.
 */
import type { Article } from './api/articles.ts';
import type { AuditScope } from './api/stockAudits.ts';
import { toLatinDigits } from './text.ts';

/** Whether a stock count with this scope looks for the article's pairs. */
export function isInScope(
  { kind, racks, brandIds, categoryIds, articleIds }: AuditScope,
  article: Pick<Article, 'id' | 'rack' | 'brandId' | 'categoryId'>,
): boolean {
  // A missing list matches nothing, and neither does an article without the id.
  const has = (ids: string[] = [], id?: string | null) => id != null && ids.includes(id);
  const spelt = (rack: string) => toLatinDigits(rack).toLowerCase();
  // Both sides are spelt alike, so "a1" finds "A1". An article without a rack counts as the empty
  // text.
  if (kind === 'RACK') return has(racks?.map(spelt), spelt(article.rack ?? ''));
  if (kind === 'BRAND') return has(brandIds, article.brandId);
  if (kind === 'CATEGORY') return has(categoryIds, article.categoryId);
  return kind === 'ALL' || has(articleIds, article.id);
}
