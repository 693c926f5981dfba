import type { ReactNode } from 'react';
import { ErrorAlert } from './ErrorAlert.tsx';
import { LoadingBlock } from './LoadingBlock.tsx';

interface Props<Data> {
  query: { data: Data | undefined; error: unknown; refetch: () => unknown };
  children: (data: Data) => ReactNode;
}

/** A spinner until the first answer, a failure with Retry, then the content, which stays up when a refresh fails. */
export function Loaded<Data>({ query, children }: Props<Data>) {
  return (
    <>
      <ErrorAlert error={query.error} onRetry={query.refetch} />
      {query.data === undefined ? !query.error && <LoadingBlock /> : children(query.data)}
    </>
  );
}
