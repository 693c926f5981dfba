import { skipToken, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useDebounceValue } from '#platform/debounce.ts';

/**
 * The server's pricing of a document while it is typed; pass null while there is nothing to price. The last answer
 * stays `shown` while the next loads. Once a request has failed it is of other contents, and so no longer `trusted`.
 */
export function usePreview<Request, Answer>(
  name: string,
  request: Request | null,
  ask: (request: Request) => Promise<Answer>,
  { quietMs, staleTime = 0 }: { quietMs: number; staleTime?: number },
) {
  const text = request ? JSON.stringify(request) : '';
  const sent = useDebounceValue(text, quietMs);
  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['purchases', name, sent],
    queryFn: sent ? () => ask(JSON.parse(sent)) : skipToken,
    retry: false,
    staleTime,
  });

  const [last, setLast] = useState<{ answer?: Answer; failed: boolean }>({ failed: false });
  if (error && !last.failed) setLast({ ...last, failed: true });
  if (!error && data && (data !== last.answer || last.failed)) setLast({ answer: data, failed: false });

  const shown = text ? last.answer : undefined;
  return {
    shown,
    trusted: last.failed ? undefined : shown,
    outdated: last.failed || sent !== text || isFetching,
    error: text ? error : null,
    retry: refetch,
  };
}
