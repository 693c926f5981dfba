import { type FetchQueryOptions, hashKey, type QueryKey } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { queryClient } from '#platform/queryClient.ts';
import { readAgain } from '#platform/readAgain.ts';
import { isSame } from './merge.ts';
import type { FormSource } from './useForm.ts';

type Query<Data, Key extends QueryKey> = FetchQueryOptions<Data, Error, Data, Key>;
/** Names the figures that matter to the step, in what was shown and in what the server says now. */
type FiguresOf<Data> = (data: Data, shown: Data) => unknown;
type Shown<Data> = Data | undefined | Promise<Data | undefined>;

/** By query, the reload after one's own last save. Until it is here, the page shows figures that one has moved oneself. */
const ownReloads = new Map<string, Promise<unknown>>();

function noteOwnSave<Data, Key extends QueryKey>(query: Query<Data, Key>): void {
  const key = hashKey(query.queryKey);
  const reload = () => queryClient.fetchQuery({ ...query, staleTime: Infinity });
  const reloaded = reload()
    // Somebody else's change has it begin anew.
    .catch(reload)
    .catch(() => undefined)
    .finally(() => ownReloads.get(key) === reloaded && ownReloads.delete(key));
  ownReloads.set(key, reloaded);
}

function shownNow<Data, Key extends QueryKey>({ queryKey }: Query<Data, Key>): Shown<Data> {
  const reload = ownReloads.get(hashKey(queryKey)) as Promise<Data | undefined> | undefined;
  return reload ?? queryClient.getQueryData<Data>(queryKey);
}

async function stillStand<Data, Key extends QueryKey>(
  query: Query<Data, Key>,
  figuresOf: FiguresOf<Data>,
  shownThen: Shown<Data>,
  counted?: unknown,
): Promise<boolean> {
  const shown = await shownThen;
  const now = await readAgain(query);
  if (shown === undefined) return false;
  const figures = figuresOf(now, shown);
  return isSame(figuresOf(shown, shown), figures) || (counted !== undefined && isSame(counted, figures));
}

// The server knows the retry of most steps by the id. A count has none, and tells what it has `counted`: its retry expects
// either those figures or the old ones, and undoes no others.

/** For a step that goes by a list as its page shows it at the press. */
export function shownFigures<Data, Key extends QueryKey>(
  query: Query<Data, Key>,
  figuresOf: FiguresOf<Data>,
  counted?: unknown,
): FormSource {
  // The list moves on while the write waits, and what then shows there is not what the person went by.
  let atPress: Shown<Data>;
  return {
    async look(retrying) {
      if (retrying && counted === undefined) return true;
      atPress ??= shownNow(query);
      const isUnchanged = await stillStand(query, figuresOf, atPress, retrying ? counted : undefined);
      if (!isUnchanged) atPress = undefined;
      return isUnchanged;
    },
    saved: () => noteOwnSave(query),
  };
}

/**
 * For a step that is typed against figures. They move under the typing when others save, so what counts is what stood
 * there when the person began.
 */
export function useShownFigures<Data, Key extends QueryKey>(
  query: Query<Data, Key>,
  figuresOf: FiguresOf<Data>,
  begun = true,
  counted?: unknown,
): FormSource {
  const shown = useRef<Shown<Data>>(undefined);
  const key = hashKey(query.queryKey);
  const shownKey = useRef(key);
  // It outlasts a look at another tab, which ends all effects of this one.
  useEffect(() => {
    if (!begun || shownKey.current !== key) shown.current = undefined;
    shownKey.current = key;
    if (begun) shown.current ??= shownNow(query);
  });
  return {
    async look(retrying) {
      if (retrying && counted === undefined) return true;
      const isUnchanged = await stillStand(query, figuresOf, shown.current, retrying ? counted : undefined);
      shown.current = shownNow(query);
      return isUnchanged;
    },
    saved() {
      noteOwnSave(query);
      shown.current = undefined;
    },
  };
}
