import type { SearchAnswer } from '@mirvo/domain/api/search.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useAddressFilter } from '#ui/address.ts';
import { isSameName } from '#ui/names.ts';
import { useTypedText } from '#ui/useTypedText.ts';
import { searchQuery } from './api.ts';

const TYPING_PAUSE_MS = 350;
const MIN_LENGTH = 2;

/** The text in the box, the text searched for (kept in the address as `q`) and what was found. */
export function useSearch() {
  const [{ q }, setAddress] = useAddressFilter({ q: '' });
  const { text, setText, committed, commit } = useTypedText(q, (next) => setAddress({ q: next }), TYPING_PAUSE_MS);
  const tooShort = committed.length < MIN_LENGTH;
  const query = useQuery({ ...searchQuery(committed), enabled: !tooShort });

  // The last answer stays on screen while the next one loads, and when that one fails.
  const [lastAnswer, setLastAnswer] = useState<SearchAnswer>();
  if (query.data && query.data !== lastAnswer) setLastAnswer(query.data);
  const answer = tooShort ? undefined : (query.data ?? lastAnswer);

  const isCurrent = answer !== undefined && isSameName(answer.q, committed);
  const exactHits = isCurrent ? answer.results.filter((hit) => hit.match === 'EXACT') : [];
  const groups = answer?.groups.filter((group) => group.hits.length > 0) ?? [];

  return {
    text,
    setText,
    committed,
    commit,
    query,
    tooShort,
    groups,
    /** Whether they were found for an earlier text. */
    outdated: answer !== query.data,
    nothingFound: isCurrent && groups.length === 0,
    exactHit: exactHits.length === 1 ? exactHits[0] : undefined,
  };
}
