/*
 * Asks for the age of a variant's stock and shows a chip with the oldest date if the pairs came in
 * on different ones. Until there is an answer it draws nothing.
 */
import { todayIst } from '@mirvo/domain/dates.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { formatDate, formatDayMonth } from '#ui/format.ts';
import { oldestStockQuery } from '../api.ts';

/** Soles crack in storage, so where the pairs came in on several dates the oldest box should go first. */
export function OldestStockHint({ variantId, locationId }: { variantId: string; locationId?: string }) {
  const t = useT();
  const online = useOfflineState((state) => state.online);
  // Offline no request starts, but an answer already in the cache is still shown.
  const stock = useQuery({ ...oldestStockQuery(variantId, locationId), enabled: online }).data;
  if (!stock?.mixed || !stock.oldestInOn) return null;
  // Compares the first four characters, the year. In January, stock from December is therefore
  // shown with its year.
  const thisYear = stock.oldestInOn.startsWith(todayIst().slice(0, 4));
  const date = (thisYear ? formatDayMonth : formatDate)(stock.oldestInOn);
  return (
    <span className="chip warning" title={t('stockops.oldest.tip', { count: stock.oldestQty })}>
      {t('stockops.oldest.hint', { date })}
    </span>
  );
}
