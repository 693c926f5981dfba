import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { ArticleKind } from '@mirvo/domain/masters.ts';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ApiError } from '#platform/apiError.ts';
import { useDebounceValue } from '#platform/debounce.ts';
import { errorMessage, t } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { isLookUpFocused } from '#ui/scans.ts';
import { showToast } from '#ui/toast.ts';
import { articleSuggestionsQuery, fetchArticleRun, scanCatalogue } from './api.ts';

export interface ArticleSearchOptions {
  /** Gets the variant too when a pair's barcode was scanned. `false` says that the article is listed already. */
  onPick: (article: Article, variant?: VariantRecord) => unknown;
  kind?: ArticleKind;
  inStockOnly?: boolean;
  /** Ids of articles not to suggest. */
  exclude?: readonly string[];
}

const TYPING_PAUSE_MS = 250;

async function findByCode(code: string) {
  const scan = await scanCatalogue(code);
  const variant = scan.kind === 'VARIANT' ? scan.variant : undefined;
  const { article } = await fetchArticleRun(scan.kind === 'VARIANT' ? scan.variant.articleId : scan.articleId);
  return { article, variant };
}

/** The state of `ArticlePicker`: its text, the suggestions for it, and the look-up of a scanned or typed code. */
export function useArticleSearch({ onPick, kind, inStockOnly = false, exclude }: ArticleSearchOptions) {
  const queryClient = useQueryClient();
  const [text, setText] = useState('');
  const [open, setOpen] = useState(false);
  const [lookUps, setLookUps] = useState(0);
  const [error, setError] = useState('');
  const list = useQuery({
    ...articleSuggestionsQuery(useDebounceValue(text.trim(), TYPING_PAUSE_MS), kind, inStockOnly),
    enabled: open,
  });
  const offered = ({ id }: Article) => !exclude?.includes(id);
  const suggestions = list.data?.rows.filter(offered) ?? [];

  // A look-up ends after the screen has moved on, and must reach the form as it stands by then.
  const latest = useRef({ onPick });
  useEffect(() => {
    latest.current = { onPick };
  });

  function type(typed: string) {
    setText(typed);
    setError('');
  }

  function choose(article: Article) {
    type('');
    setOpen(false);
    onPick(article);
  }

  /** Whoever scans with the cursor elsewhere may not see this field. */
  function complain(problem: string) {
    setError(problem);
    if (!isLookUpFocused()) showToast(problem, 'warning');
  }

  /** Asked for afresh: a gun's Enter comes while the list still shows the suggestions for an earlier text. */
  async function onlyMatch(code: string): Promise<Article | undefined> {
    const matches = await queryClient.fetchQuery(articleSuggestionsQuery(code, kind, inStockOnly)).catch(() => null);
    const [article, another] = matches?.rows.filter(offered) ?? [];
    return another ? undefined : article;
  }

  async function lookUp(scanned: string) {
    const code = scanned.trim();
    if (!code) return;
    setError('');
    setLookUps((count) => count + 1);
    const found = await findByCode(code).catch(async (failure: unknown) => {
      const unknownCode = failure instanceof ApiError && failure.status === 404;
      const article = unknownCode && (await onlyMatch(code));
      if (article) return { article, variant: undefined };
      complain(unknownCode ? t('footwear.scan.notFound', { code }) : errorMessage(failure));
      return null;
    });
    setLookUps((count) => count - 1);
    // Closed after a failure too, because the list would cover the message.
    setOpen(false);
    if (!found) return;
    // A gun may already be typing the next code.
    setText((current) => (current === text ? '' : current));
    // Drawn at once, so that an answer that comes together with this one adds to a list that has this pair.
    const taken = flushSync(() => latest.current.onPick(found.article, found.variant));
    if (taken === false)
      complain(t('footwear.scan.listed', { article: joinParts(found.article.articleNo, found.article.name) }));
  }

  return {
    text,
    type,
    open,
    setOpen,
    suggestions,
    listing: list.isFetching,
    listError: list.error,
    busy: lookUps > 0,
    error,
    choose,
    lookUp,
  };
}
