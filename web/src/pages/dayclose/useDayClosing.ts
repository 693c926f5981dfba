import type { CashCount, CloseDayResult } from '@mirvo/domain/api/dayClose.ts';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useToday } from '#platform/today.ts';
import { shownFigures } from '#ui/shownFigures.ts';
import { usePosting } from '#ui/usePosting.ts';
import { closeDay, DAY_CLOSE_KEYS, dayPreviewQuery } from './api.ts';
import { isBegun, NOTHING_TYPED, type TypedCount, useTypedCounts } from './useTypedCounts.ts';

/** The day's close as this panel knows it: its own answer outranks any preview, until the date changes or somebody counts again. */
export function useDayClosing() {
  const queryClient = useQueryClient();
  const [address, setAddress] = useSearchParams();
  const today = useToday();
  const [openedOn, setOpenedOn] = useState(today);
  const counts = useTypedCounts();
  // Whoever comes back to a count is on its day again.
  const [resumed, setResumed] = useState(counts.last);
  const asked = address.get('date') ?? resumed?.id;
  const chosen = asked && asked <= today ? asked : openedOn;
  // A count that was begun before midnight closes that day. A page that was only looked at goes on to the new one.
  const date = chosen === openedOn && !isBegun(counts.of(chosen)) ? today : chosen;
  const [recounted, setRecounted] = useState(
    address.get('reclose') === '1' || counts.of(date)?.recounting ? date : null,
  );
  const recounting = recounted === date;
  const [answer, setAnswer] = useState<(CloseDayResult & { at: number }) | null>(null);

  const fetched = useQuery(dayPreviewQuery(date));
  const isReplaced =
    answer && fetched.dataUpdatedAt > answer.at && fetched.data?.closed?.countedCash !== answer.dayClose.countedCash;
  if (answer && (isReplaced || answer.preview.date !== date)) setAnswer(null);
  const preview = [['dayclose', 'preview']];
  useInvalidateOnSocketEvents({
    'invoice.created': preview,
    'invoice.cancelled': preview,
    'dayclose.saved': [['dayclose']],
  });

  const closed = answer?.dayClose ?? fetched.data?.closed;

  const save = usePosting(
    async (count: CashCount) => {
      const result = await closeDay({ date, ...count, reclose: recounting || undefined }).catch((error: unknown) => {
        if (isApiErrorCode(error, 'DAY_ALREADY_CLOSED')) void queryClient.invalidateQueries(dayPreviewQuery(date));
        throw error;
      });
      counts.forgetStored(date);
      return result;
    },
    {
      inline: true,
      endsForm: true,
      // What another counter has taken since is a difference that nobody has seen.
      source: shownFigures(dayPreviewQuery(date), ({ cash }) => cash.expected),
      refresh: DAY_CLOSE_KEYS,
      onSuccess: (result) => {
        if (date !== today) setAddress({ date }, { replace: true });
        setOpenedOn(today);
        setAnswer({ ...result, at: Date.now() });
        setRecounted(null);
        counts.forget(date);
        window.scrollTo({ top: 0, behavior: 'smooth' });
      },
    },
  );

  function recount(on: boolean) {
    setRecounted(on ? date : null);
    counts.forget(date);
    if (on) void fetched.refetch();
    save.reset();
  }

  return {
    date,
    isDateChosen: address.has('date'),
    today,
    answer,
    // A new count is compared with the books of now. Otherwise a closed day shows those that its count was compared with.
    preview: {
      data: (!recounting && (answer?.preview ?? closed?.summary)) || fetched.data,
      error: fetched.error,
      refetch: fetched.refetch,
    },
    closed,
    save,
    recounting,
    recount,
    count: {
      typed: counts.of(date) ?? NOTHING_TYPED,
      onChange: (change: Partial<TypedCount>) => counts.type(date, recounting, change),
    },
    chooseDate(day?: string) {
      save.reset();
      setOpenedOn(today);
      setResumed(undefined);
      setAddress(day ? { date: day } : {}, { replace: true });
    },
    afterReopen() {
      setAnswer(null);
      save.reset();
    },
  };
}
