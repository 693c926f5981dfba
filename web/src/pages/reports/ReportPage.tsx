/*
 * Looks up the address's `code` in the report catalogue and hands the matching definition to the
 * runner, or explains why there is none.
 */
import { useParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useReportCatalogue } from './api.ts';
import { ReportRunner } from './ReportRunner.tsx';

export function ReportPage() {
  const t = useT();
  const { code } = useParams();
  const { data, isLoading, error, refetch } = useReportCatalogue();
  const definition = data?.find((report) => report.code === code);
  // The order matters: a definition already held wins over an error, so a failed reload of the
  // catalogue leaves the report open. The error shows when no definition was found.
  if (isLoading) return <LoadingBlock />;
  if (definition) return <ReportRunner definition={definition} />;
  return (
    <>
      <PageHeader back="/reports" title={t('reports.title')} />
      {error ? (
        <ErrorAlert error={error} onRetry={refetch} />
      ) : (
        <EmptyState title={t('reports.notAvailable')} sub={t('reports.notAvailableSub')} />
      )}
    </>
  );
}
