/*
 * Holds the label tabs and takes the open one from the address, so that a link can lead straight
 * to a tab or an article. The article, relabel and carton tabs sit in KeptTab wrappers that are
 * told whether to show, while the history is mounted only while its tab is open. The history lists
 * past jobs, each with a shortened list of article numbers.
 */
import type { LabelHistoryEntry } from '@mirvo/domain/api/labels.ts';
import { useQuery } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { KeptTab } from '#ui/KeptTab.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { StockToolChips } from '../kit/StockToolChips.tsx';
import { labelHistoryQuery } from './api.ts';
import { ArticleLabelsTab } from './ArticleLabelsTab.tsx';
import { CartonLabelsTab } from './CartonLabelsTab.tsx';
import { RelabelTab } from './RelabelTab.tsx';

export function LabelsPage() {
  const t = useT();
  const [params, setParams] = useSearchParams();
  // An absent or unknown tab name falls back to the article tab, which is why that tab needs no
  // name in the address.
  const tab = (['relabel', 'carton', 'history'] as const).find((name) => name === params.get('tab')) ?? 'article';
  // Also the key of the article tab. That tab reads its first id into state only when it mounts,
  // so another id has to remount it to take effect.
  const article = params.get('article');
  return (
    <>
      <PageHeader title={t('stockops.labels.title')} subtitle={t('stockops.labels.subtitle')} />
      <StockToolChips here="labels" />
      <TabBar
        value={tab}
        onChange={(chosen) =>
          setParams(chosen === 'article' ? { ...(article && { article }) } : { tab: chosen }, { replace: true })
        }
        options={[
          { value: 'article', label: t('stockops.labels.tabArticle') },
          { value: 'relabel', label: t('stockops.labels.tabRelabel') },
          { value: 'carton', label: t('stockops.labels.tabCarton') },
          { value: 'history', label: t('stockops.labels.tabHistory') },
        ]}
      />
      <KeptTab shown={tab === 'article'}>
        <ArticleLabelsTab key={article} firstId={article} />
      </KeptTab>
      <KeptTab shown={tab === 'relabel'}>
        <RelabelTab />
      </KeptTab>
      <KeptTab shown={tab === 'carton'}>
        <CartonLabelsTab />
      </KeptTab>
      {tab === 'history' && <LabelHistoryTab />}
    </>
  );
}

/**
 * Article numbers written out per history row before the rest become a count.
 */
const ARTICLES_NAMED = 4;

function articlesText({ items }: LabelHistoryEntry): string {
  // A job has an item per label kind, so one article may occur several times. The Set names it
  // once, in the order of first appearance.
  const numbers = [...new Set(items.map((item) => item.articleNo))];
  // With six different articles this is 2, and the text ends in " +2". With four or fewer it is
  // zero or negative and nothing is added.
  const others = numbers.length - ARTICLES_NAMED;
  return numbers.slice(0, ARTICLES_NAMED).join(', ') + (others > 0 ? ` +${others}` : '');
}

function LabelHistoryTab() {
  const t = useT();
  const history = useQuery(labelHistoryQuery);
  return (
    <Loaded query={history}>
      {({ rows }) => (
        <ListCard empty={t('stockops.labels.noHistory')}>
          {rows.map((job) => (
            <ListRow
              key={job.id}
              title={joinParts(t(`stockops.labels.kind.${job.kind}`), job.refNo)}
              sub={
                <>
                  <div>{articlesText(job)}</div>
                  {joinParts(formatDateTime(job.createdAt), job.staffName)}
                </>
              }
              right={t('stockops.labels.labelsN', { count: job.labels })}
            />
          ))}
        </ListCard>
      )}
    </Loaded>
  );
}
