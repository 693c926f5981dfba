/*
 * Changes one property of many articles at once, in the order filter, change, preview, confirm; a
 * second tab holds the BIS list. The filter and the change are put together into one edit object,
 * which goes to the preview and later to the apply call. The apply button exists only while there
 * is a preview answer, and the id of that preview is sent along. If the figures move while the
 * question is open, the dialog is closed so that the new preview can be seen.
 */
import type { BulkEditPreview } from '@mirvo/domain/api/stockops.ts';
import { ARTICLE_STATUSES } from '@mirvo/domain/footwear.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { isApiErrorCode } from '#platform/apiError.ts';
import { mastersQuery } from '#platform/masters.ts';
import { errorMessage, useT, type Translate } from '#platform/messages.ts';
import { useAddressChoice } from '#ui/address.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { useForm } from '#ui/useForm.ts';
import type { FormSource } from '#ui/useForm.ts';
import { applyBulkEdit, previewBulkEdit } from '../api.ts';
import { ArticleChoiceBar } from '../kit/ArticleChoiceBar.tsx';
import { chosenArticles, NO_ARTICLE_CHOICE } from '../kit/filters.ts';
import { usePreview } from '../kit/hooks.ts';
import { StockToolChips } from '../kit/StockToolChips.tsx';
import { BisListTab } from './BisListTab.tsx';
import { bulkChangeOf, FIRST_CHANGE } from './bulkChange.ts';
import { BulkPreviewRows } from './BulkPreviewRows.tsx';
import { ChangeFields } from './ChangeFields.tsx';

export function BulkEditPage() {
  const t = useT();
  // The tab is kept in the address and falls to 'edit' by default. Only the chosen tab is mounted.
  const [tab, setTab] = useAddressChoice('tab', ['edit', 'bis'] as const, 'edit');
  return (
    <>
      <PageHeader title={t('stockops.bulk.title')} subtitle={t('stockops.bulk.subtitle')} />
      <StockToolChips here="bulk" />
      <TabBar
        value={tab}
        onChange={setTab}
        options={[
          { value: 'edit', label: t('stockops.bulk.tabEdit') },
          { value: 'bis', label: t('stockops.bulk.tabBis') },
        ]}
      />
      {tab === 'edit' ? <ChangeArticlesTab /> : <BisListTab />}
    </>
  );
}

/**
 * Names the articles when prices would fall below cost: a list of 'A12' and 'B7' is worded as
 * 'A12, B7'. Any other error, or this one without a list, gets the general message.
 */
function bulkErrorText(t: Translate, error: unknown): string {
  const articles = isApiErrorCode(error, 'MRP_BELOW_COST') && error.details?.articles;
  return Array.isArray(articles) ? t('stockops.bulk.belowCost', { list: articles.join(', ') }) : errorMessage(error);
}

/** Pairs are sold all day, which changes no price. */
const changesOf = ({ rows }: BulkEditPreview) =>
  rows.map(({ articleId, before, after }) => ({ articleId, before, after }));

function ChangeArticlesTab() {
  const t = useT();
  const filter = useForm(NO_ARTICLE_CHOICE);
  const form = useForm(FIRST_CHANGE);
  // Rebuilt from both forms on every render, so it is always what the inputs say at the moment.
  const edit = { filter: chosenArticles(filter.values), change: bulkChangeOf(form.values) };
  const { answer, ...preview } = usePreview(edit, previewBulkEdit, changesOf);
  const [confirming, setConfirming] = useState(false);
  // The refusal is kept with the id of the preview it answered. Once another preview has taken
  // over, the ids differ and the old error is no longer shown.
  const [refused, setRefused] = useState<{ previewId?: string; error: unknown } | null>(null);
  // True as soon as one filter has a value. Without any, the preview button is disabled, and as
  // applying needs a preview, an edit of the whole stock can't be started by leaving the filter
  // empty.
  const filtered = Object.values(edit.filter).some(Boolean);

  // The preview's own source with one method replaced; the dialog gets this one.
  const source: FormSource = {
    ...preview.source,
    // Asks the preview whether its figures still hold and passes the answer on as it came, adding
    // only the closing of the dialog.
    async look(retrying) {
      // Must be awaited before the dialog is touched, since an unchanged preview leaves the
      // question standing.
      const unchanged = await preview.source.look(retrying);
      // The new prices stand behind the question, which must have gone by the time that they are told of.
      if (!unchanged) flushSync(() => setConfirming(false));
      return unchanged;
    },
  };

  // Keeps the error for the page and still lets the dialog know that the edit failed.
  async function runBulkEdit() {
    try {
      // The await matters: with a bare return, a rejection would pass by the catch below and never
      // be recorded.
      return await applyBulkEdit(edit, preview.id);
    } catch (error) {
      setRefused({ previewId: preview.id, error });
      // Without this the dialog would take the failed edit for a success, report it as done and
      // drop the preview.
      throw error;
    }
  }

  // A price change of 0 can't be previewed, which covers an amount not yet typed, as bulkChangeOf
  // turns that into 0. The other kinds have no price part, so the check doesn't hold them back. An
  // error of the preview itself goes before a refusal of the edit.
  return (
    <>
      <SectionCard title={t('stockops.bulk.step1')}>
        <ArticleChoiceBar value={filter.values} onChange={filter.set} statuses={ARTICLE_STATUSES} />
        {!filtered && <Alert severity="info">{t('stockops.bulk.pickFilter')}</Alert>}
      </SectionCard>
      <SectionCard title={t('stockops.bulk.step2')}>
        <ChangeFields form={form} />
        <ButtonRow sx={{ mt: 1 }}>
          <Button
            variant="contained"
            disabled={!filtered || edit.change.price?.value === 0}
            loading={preview.busy}
            onClick={preview.run}
          >
            {t('stockops.bulk.preview')}
          </Button>
        </ButtonRow>
      </SectionCard>
      <ErrorAlert
        error={preview.error ?? (refused?.previewId === preview.id ? refused?.error : null)}
        errorText={(error) => bulkErrorText(t, error)}
      />
      {answer && (
        <SectionCard
          title={t('stockops.bulk.step3', { count: answer.count })}
          actions={
            <Button variant="contained" disabled={answer.count === 0} onClick={() => setConfirming(true)}>
              {t('stockops.bulk.apply', { count: answer.count })}
            </Button>
          }
        >
          <BulkPreviewRows rows={answer.rows} change={form.values} />
          <ConfirmDialog
            open={confirming}
            title={t('stockops.bulk.confirmTitle', { count: answer.count })}
            body={t('stockops.bulk.confirmBody')}
            confirmLabel={t('stockops.bulk.apply', { count: answer.count })}
            onConfirm={runBulkEdit}
            source={source}
            success={({ count }) => t('stockops.bulk.done', { count })}
            refresh={[['article'], ['articles'], ['stockops'], mastersQuery.queryKey]}
            onSuccess={preview.drop}
            onClose={() => setConfirming(false)}
          />
        </SectionCard>
      )}
    </>
  );
}
