import { useNavigate } from 'react-router';
import { wayBack } from '#hands/backPress.ts';
import { isRecord } from '#platform/record.ts';

/** One step back. From a page that was opened by its address, which has none of ours behind it, to the given one. */
export function useGoBack() {
  const navigate = useNavigate();
  return (otherwise: string) => {
    const entry: unknown = history.state;
    if (isRecord(entry) && Number(entry.idx) > 0) void navigate(-1);
    else (wayBack() ?? (() => void navigate(otherwise, { replace: true })))();
  };
}
