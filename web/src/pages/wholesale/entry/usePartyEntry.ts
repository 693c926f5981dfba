import type { PreviewRequest } from '@mirvo/domain/api/wholesale/bills.ts';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useDebounceValue } from '#platform/debounce.ts';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi } from '../api.ts';
import { buildWholesaleLines, type ArticleEntryBlock } from './blocks.ts';
import type { EntryDraft } from './entryDraft.ts';
import type { ChosenParty } from './perParty.tsx';

const PREVIEW_PAUSE_MS = 350;

/** A new bill, order or challan. It starts from what waits for its party. */
export function usePartyEntry<Values extends object>(
  draft: EntryDraft<Values>,
  { party, setParty }: ChosenParty,
  emptyForm: () => Values,
) {
  const customerId = party?.id ?? '';
  const [typed] = useState(() => draft.of(customerId));
  const [empty] = useState(emptyForm);
  const form = useForm(typed?.form ?? empty);
  const [blocks, setBlocks] = useState<ArticleEntryBlock[]>(typed?.blocks ?? []);
  const request = { customerId, lines: party ? buildWholesaleLines(blocks) : [] };
  return { typed, empty, form, entry: { party, setParty, blocks, setBlocks, request } };
}

export type PartyEntry = ReturnType<typeof usePartyEntry>['entry'];

/** The server's figures for an entry. The last answer stays up, `stale`, until the one for this very entry has come. */
export function useWholesalePreview(request: PreviewRequest, paused: boolean) {
  const text = JSON.stringify(request);
  const settled = useDebounceValue(text, PREVIEW_PAUSE_MS);
  const hasLines = request.lines.length > 0;
  const { data, error, isFetching, isPlaceholderData, refetch } = useQuery({
    queryKey: ['ws', 'preview', settled],
    queryFn: () => wholesaleApi.preview(JSON.parse(settled)),
    enabled: hasLines && settled === text && !paused,
    placeholderData: keepPreviousData,
    retry: false,
    // A save whose answer was lost may be booked, and its own cartons and advance would then count against it.
    staleTime: Infinity,
    gcTime: 0,
  });
  const preview = hasLines ? data : undefined;
  const isOfAnother = isPlaceholderData || settled !== text;
  return {
    preview,
    error: hasLines ? error : null,
    askAgain: refetch,
    stale: isFetching || isOfAnother,
    /** What the person sees for this very entry, also while newer prices are on their way. */
    total: isOfAnother ? undefined : preview?.totals.total,
  };
}
