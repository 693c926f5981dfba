/*
 * Shows how far a stock audit has come: totals on top, then a bar per rack, then a bar per
 * article. All figures arrive ready in `progress`, so nothing is summed here. The article list
 * starts with what is left to count, and a button switches it to all articles and back.
 */
import type { StockAuditDetail } from '@mirvo/domain/api/stockAudits.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { CountedBar } from './auditMarks.tsx';

/**
 * Limits the bars drawn, not the count in the title: with 350 articles left, the title says 350
 * and the first 200 get a bar. As counted ones drop out of the list, later ones move up into view.
 */
const MOST_ARTICLES_SHOWN = 200;

/**
 * The rack section appears from two racks on, since a single one would only repeat the totals.
 * Pairs without a rack come as an entry with a null `rack` and get a label of their own.
 */
export function AuditProgressTab({ detail: { progress, unknown } }: { detail: StockAuditDetail }) {
  const t = useT();
  const [all, setAll] = useState(false);
  // Finished articles are hidden until `all` is set. Once each one is done the list is empty and
  // the "all counted" note appears; the button still brings the finished ones back.
  const shown = progress.byArticle.filter((article) => all || !article.done);
  return (
    <>
      <StatGrid>
        <StatCard
          label={t('stockops.audit.counted')}
          value={formatCount(progress.countedPairs)}
          sub={t('stockops.audit.expectedN', { count: progress.expectedPairs })}
        />
        <StatCard label={t('stockops.audit.articlesDone')} value={`${progress.articlesDone} / ${progress.articles}`} />
        <StatCard label={t('stockops.audit.sizesDone')} value={`${progress.sizesCounted} / ${progress.sizes}`} />
        <StatCard
          label={t('stockops.audit.unknownCodes')}
          value={unknown.length}
          tone={unknown.length > 0 ? 'error' : 'default'}
        />
      </StatGrid>
      {progress.byRack.length > 1 && (
        <SectionCard title={t('stockops.audit.byRack')}>
          <CardGrid columns={{ md: 2 }}>
            {progress.byRack.map(({ rack, ...figures }) => (
              <CountedBar key={rack} label={rack ?? t('stockops.audit.noRack')} {...figures} />
            ))}
          </CardGrid>
        </SectionCard>
      )}
      <SectionCard
        title={all ? t('stockops.audit.allArticles') : t('stockops.audit.leftToCount', { count: shown.length })}
        actions={
          <Button onClick={() => setAll(!all)}>{t(all ? 'stockops.audit.showLeft' : 'stockops.audit.showAll')}</Button>
        }
      >
        {shown.length === 0 && <EmptyState title={t('stockops.audit.allCounted')} />}
        <CardGrid columns={{ md: 2 }}>
          {shown
            .slice(0, MOST_ARTICLES_SHOWN)
            .map(({ articleId, articleNo, name, rack, inScope, counted, expected }) => (
              <CountedBar
                key={articleId}
                counted={counted}
                expected={expected}
                label={
                  <>
                    <b>{articleNo}</b> · {joinParts(name, rack, !inScope && t('stockops.audit.outOfScope'))}
                  </>
                }
              />
            ))}
        </CardGrid>
      </SectionCard>
    </>
  );
}
