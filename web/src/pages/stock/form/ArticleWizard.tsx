import type { Article, ArticleSaveResult } from '@mirvo/domain/api/articles.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { stockKeys, useRefreshStock } from '#topics/footwear/refreshStock.ts';
import { ActionBar } from '#ui/ActionBar.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { usePosting } from '#ui/usePosting.ts';
import { createArticle, updateArticle } from '../api.ts';
import { buildArticleSaveRequest } from './articleForm.ts';
import { BasicStep } from './BasicStep.tsx';
import { ColoursStep } from './ColoursStep.tsx';
import { ExtrasStep } from './ExtrasStep.tsx';
import { PricesStep } from './PricesStep.tsx';
import { SizesStep } from './SizesStep.tsx';
import { StepIndicator } from './StepIndicator.tsx';
import { useArticleEditor } from './useArticleEditor.ts';

const STEP_SCREENS = [BasicStep, SizesStep, ColoursStep, PricesStep, ExtrasStep];

interface Props {
  saved?: Article;
  onSaved: (result: ArticleSaveResult) => unknown;
}

export function ArticleWizard({ saved, onSaved }: Props) {
  const t = useT();
  const queryClient = useQueryClient();
  const refreshStock = useRefreshStock();
  const editor = useArticleEditor(saved);
  const { form, step, stepError, goToStep } = editor;
  const StepScreen = STEP_SCREENS[step] ?? BasicStep;
  const onLastStep = step === STEP_SCREENS.length - 1;

  async function saveArticleForm() {
    const request = buildArticleSaveRequest(form.values, editor);
    const result = await (saved ? updateArticle(saved.id, request) : createArticle(request));
    // A season typed here joins the masters' list of seasons.
    await Promise.all([refreshStock(result.article.id), queryClient.invalidateQueries(mastersQuery)]);
    return result;
  }
  const saving = usePosting(saveArticleForm, {
    inline: true,
    endsForm: true,
    source: editor.source,
    refresh: stockKeys(),
    onSuccess: onSaved,
  });
  useKeepTyped(!saved && form.isBegun, saving.savedAway);

  // The buttons stay in view on a long step, so what they have to say may lie below the fold.
  const problem = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (stepError) problem.current?.scrollIntoView({ block: 'nearest' });
  }, [stepError]);

  const back = (
    <Button
      data-steps-back={step > 0 || undefined}
      disabled={step === 0 || saving.busy}
      onClick={() => goToStep(step - 1)}
    >
      {t('common.back')}
    </Button>
  );
  const variantCount = form.values.sizes.length * form.values.colours.length;
  return (
    <>
      <StepIndicator step={step} onStep={goToStep} />
      <StepScreen {...editor} />
      {stepError && (
        <Alert ref={problem} severity="error" sx={{ mb: 2 }}>
          {t(stepError)}
        </Alert>
      )}
      <ErrorAlert error={saving.error} />
      <ActionBar summary={back}>
        {(saved || onLastStep) && (
          <Button
            variant={onLastStep ? 'contained' : 'outlined'}
            loading={saving.busy}
            onClick={() => editor.passes() && saving.run()}
          >
            {saved ? t('common.save') : t('stock.wizard.saveAll', { count: variantCount })}
          </Button>
        )}
        {!onLastStep && (
          // A button of its own for each step, so that a double click takes one step only.
          <Button key={step} variant="contained" onClick={() => goToStep(step + 1)}>
            {t('common.next')}
          </Button>
        )}
      </ActionBar>
    </>
  );
}
