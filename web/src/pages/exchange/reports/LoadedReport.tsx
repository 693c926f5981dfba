/*
 * Wraps a report's query in Loaded and hands the fetched report to the caller's render function,
 * or shows a shared empty notice when `size` gives zero.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { Loaded } from '#ui/Loaded.tsx';

interface Props<Report> {
  query: UseQueryResult<Report>;
  /** How much the report has to tell. */
  size: (report: Report) => number;
  /**
   * Called only when `size` is above zero, so it may count on something to draw.
   */
  children: (report: Report) => ReactNode;
}

export function LoadedReport<Report>({ query, size, children }: Props<Report>) {
  const t = useT();
  return (
    <Loaded query={query}>
      {(report) =>
        size(report) > 0 ? (
          children(report)
        ) : (
          <EmptyState title={t('exchange.rep.empty')} sub={t('exchange.rep.emptySub')} />
        )
      }
    </Loaded>
  );
}
