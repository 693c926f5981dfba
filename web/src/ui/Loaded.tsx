import type { ReactNode } from 'react';
import { ErrorAlert } from './ErrorAlert.tsx';
import { LoadingBlock } from './LoadingBlock.tsx';
import { Outdated } from './Outdated.tsx';

interface Props<Data> {
  query: { data: Data | undefined; error: unknown; refetch: () => unknown; isPlaceholderData?: boolean };
  /** For a module that words its failures itself. */
  errorText?: (error: unknown) => string;
  /** Stands above a failure in place of a header that is made from the data, so that the page keeps its way back. */
  errorHeader?: ReactNode;
  children: (data: Data) => ReactNode;
}

/**
 * A spinner until the first answer, a failure with Retry, then the content, which stays up when a refresh fails. Where a
 * query keeps its previous data, what was there before another filter or page was chosen is dimmed.
 */
export function Loaded<Data>({ query, errorText, errorHeader, children }: Props<Data>) {
  return (
    <>
      {query.data === undefined && Boolean(query.error) && errorHeader}
      <ErrorAlert error={query.error} onRetry={query.refetch} errorText={errorText} />
      {query.data === undefined ? (
        !query.error && <LoadingBlock />
      ) : (
        <Outdated when={query.isPlaceholderData}>{children(query.data)}</Outdated>
      )}
    </>
  );
}
