import type { ArticleSaveResult } from '@mirvo/domain/api/articles.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { articleLink } from '#topics/footwear/articles.ts';
import { useGoBack } from '#ui/goBack.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ArticleSaved } from './ArticleSaved.tsx';
import { ArticleWizard } from './ArticleWizard.tsx';

export function ArticleFormPage() {
  const id = useRouteId();
  return <Box sx={{ maxWidth: 900, mx: 'auto' }}>{id ? <EditArticle id={id} /> : <NewArticle />}</Box>;
}

function NewArticle() {
  const t = useT();
  const [result, setResult] = useState<ArticleSaveResult | null>(null);
  return (
    <>
      <PageHeader title={t('stock.newArticle')} back="/stock" />
      {result ? <ArticleSaved {...result} onAnother={() => setResult(null)} /> : <ArticleWizard onSaved={setResult} />}
    </>
  );
}

function EditArticle({ id }: { id: string }) {
  const t = useT();
  const [isSaved, setIsSaved] = useState(false);
  const goBack = useGoBack();
  function leave() {
    // While a later step is open, Back leads to the one before.
    flushSync(() => setIsSaved(true));
    goBack(articleLink(id));
  }
  const { data, error, refetch, isFetchedAfterMount } = useQuery(articleRunQuery(id));
  // The form is filled once and saved whole, so a copy from the cache could undo what another device has changed since.
  const fresh = { data: isFetchedAfterMount ? data : undefined, error, refetch };
  return (
    <Loaded query={fresh} errorHeader={<PageHeader title={t('stock.article')} back="/stock" />}>
      {({ article }) => (
        <>
          <PageHeader title={t('stock.wizard.editTitle', { articleNo: article.articleNo })} back={articleLink(id)} />
          {!isSaved && <ArticleWizard saved={article} onSaved={leave} />}
        </>
      )}
    </Loaded>
  );
}
