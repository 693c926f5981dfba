import type { Article } from '@mirvo/domain/api/articles.ts';
import { path } from '#platform/path.ts';

export const articleLink = (id: string) => path`/stock/${id}`;

export const labelsLinkForArticle = (id: string) => path`/labels?article=${id}`;

/** The article's own photos, then those of its colours. */
export const articlePhotos = ({ photos, colours }: Pick<Article, 'photos' | 'colours'>): string[] => [
  ...(photos ?? []),
  ...colours.flatMap(({ photo }) => photo ?? []),
];

/** The price that replaces the MRP, or null. A clearance price left on an article of another status does not count. */
export const clearancePriceOf = ({
  status,
  clearancePrice,
}: {
  status: Article['status'];
  clearancePrice?: number | null;
}) => (status === 'CLEARANCE' && clearancePrice) || null;
