import type { Article } from '@mirvo/domain/api/articles.ts';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { readAgain } from '#platform/readAgain.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { mayHideFields } from '#ui/unreadFields.ts';
import { useForm } from '#ui/useForm.ts';
import { useSeesCost } from '../rights.ts';
import { ARTICLE_FORM_DEFAULTS, ARTICLE_FORM_STEPS, articleStepError, articleToForm } from './articleForm.ts';
import { sizeChoicesOf } from './picks.ts';

export type ArticleEditor = ReturnType<typeof useArticleEditor>;

const editedArticle = (saved: Article | undefined) => ({
  ...(saved ? articleToForm(saved) : ARTICLE_FORM_DEFAULTS),
  // Pairs that came in before the article had an MRP bear no sticker, and its first one can be typed here.
  stockInHand: Boolean(saved?.mrp) && (saved?.stockQty ?? 0) > 0,
});

/** The form of a new or a saved article, and the way through its steps. A refresh of `saved` leaves the form alone. */
export function useArticleEditor(saved: Article | undefined) {
  const seesCost = useSeesCost();
  const form = useForm(() => editedArticle(saved));
  const { stockInHand } = form.values;
  const [step, setStep] = useState(0);
  const [showErrors, setShowErrors] = useState(false);
  const sizeChoices = sizeChoicesOf(form.values, useLookupMasters().scale(form.values.sizeScaleId));
  const { mrp, cost } = form.values;
  // A cost that rose with a later purchase must not block edits that leave the prices alone.
  const isRepriced = (mrp ?? 0) !== (saved?.mrp ?? 0) || (cost ?? 0) !== (saved?.cost ?? 0);
  const errors = ARTICLE_FORM_STEPS.map((name) => articleStepError(form.values, name, seesCost && isRepriced));

  /** Whether the first steps pass. If one does not, the form turns to it and says why. */
  function passes(steps = errors.length): boolean {
    const failing = errors.slice(0, steps).findIndex(Boolean);
    if (failing >= 0) setStep(failing);
    setShowErrors(failing >= 0);
    return failing < 0;
  }

  function goToStep(target: number) {
    if (!mayHideFields() || !passes(target)) return;
    setStep(target);
    window.scrollTo(0, 0);
  }

  return {
    form,
    saved,
    seesCost,
    source: saved && form.record(async () => editedArticle((await readAgain(articleRunQuery(saved.id))).article)),
    stockInHand,
    sizeChoices,
    tickedSizes: sizeChoices.filter((size) => form.values.sizes.includes(size)),
    step,
    showErrors,
    stepError: showErrors ? errors[step] : null,
    passes,
    goToStep,
  };
}
