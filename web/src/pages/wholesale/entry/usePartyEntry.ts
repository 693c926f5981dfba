import type { PreviewRequest } from '@mirvo/domain/api/wholesale/bills.ts';
import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { partyRowOf } from '@mirvo/domain/partyRow.ts';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useDebounceValue } from '#platform/debounce.ts';
import type { Form } from '#ui/useForm.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { buildWholesaleLines, type ArticleEntryBlock } from './blocks.ts';
import type { EntryDraft, TypedEntry } from './entryDraft.ts';

const PREVIEW_PAUSE_MS = 350;

function usePresetParty(typedId: string | undefined) {
  const id = useSearchParams()[0].get('party') ?? typedId;
  const { data } = useQuery({ ...wholesaleQueries.party(id ?? ''), enabled: Boolean(id) });
  return { named: Boolean(id), party: useMemo(() => (data ? partyRowOf(data) : null), [data]) };
}

/** The party and the articles of a new bill, order or challan, `typed` is what was left standing there. */
export function usePartyEntry<Values extends object>(
  draft: EntryDraft<Values>,
  typed: TypedEntry<Values> | null,
  form: Form<Values>,
) {
  const preset = usePresetParty(typed?.partyId);
  // Undefined until somebody chooses: from then on the preset party no longer counts.
  const [chosen, setChosen] = useState<PartyRow | null>();
  const [blocks, setBlocks] = useState<ArticleEntryBlock[]>(typed?.blocks ?? []);
  const party = chosen === undefined ? preset.party : chosen;

  return {
    party,
    isPreset: preset.named,
    blocks,
    setBlocks,
    request: { customerId: party?.id ?? '', lines: party ? buildWholesaleLines(blocks) : [] },
    /** Rates are the party's own, so another party starts without articles, or with those that wait for it. */
    setParty(next: PartyRow | null) {
      setChosen(next);
      const waiting = next && draft.of(next.id);
      if (next) setBlocks(waiting?.blocks ?? []);
      if (waiting) form.reset(waiting.form);
    },
    clear() {
      setChosen(null);
      setBlocks([]);
    },
  };
}

export type PartyEntry = ReturnType<typeof usePartyEntry>;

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
  return {
    preview: hasLines ? data : undefined,
    error: hasLines ? error : null,
    askAgain: refetch,
    stale: isFetching || isPlaceholderData || settled !== text,
  };
}
