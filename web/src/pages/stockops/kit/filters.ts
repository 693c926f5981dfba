/*
 * Form state marks an unchosen field with an empty string, and the chosen functions turn that into
 * undefined for the request.
 */
import type { ArticleFilter } from '@mirvo/domain/api/stockops.ts';
import type { ArticleStatus } from '@mirvo/domain/footwear.ts';

export const NO_TARGET = { brandId: '', categoryId: '' };
export type Target = typeof NO_TARGET;

/** A filter as a request names it: only the fields that were chosen. */
export const chosenTarget = ({ brandId, categoryId }: Target) => ({
  brandId: brandId || undefined,
  categoryId: categoryId || undefined,
});

export interface ArticleChoice extends Target {
  season: string;
  status: ArticleStatus | '';
}

export const NO_ARTICLE_CHOICE: ArticleChoice = { ...NO_TARGET, season: '', status: '' };

/**
 * With only season 'SS' chosen, every other field comes out undefined.
 */
export const chosenArticles = (choice: ArticleChoice): ArticleFilter => ({
  ...chosenTarget(choice),
  season: choice.season || undefined,
  status: choice.status || undefined,
});
