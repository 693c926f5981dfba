import type { CartonScan, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { isApiErrorCode, isNetworkError } from '#platform/apiError.ts';
import { typedEntries } from '#platform/typedEntries.ts';
import { isSame } from '#ui/merge.ts';
import type { ArticleEntryBlock } from './blocks.ts';

/** What stands on a screen of new bills, orders or challans. Only a bill has cartons and lots. */
export interface TypedEntry<Form> {
  partyId: string;
  blocks: ArticleEntryBlock[];
  form: Form;
  cartons?: CartonScan[];
  lots?: OddSizeLot[];
  /** Under which it was sent. */
  id?: string;
}

export type EntryDraft<Form> = ReturnType<typeof entryDraft<Form>>;

/** Keeps what is typed for each party until it is saved. */
export function entryDraft<Form>(kind: 'bill' | 'order' | 'challan') {
  type Entry = TypedEntry<Form>;
  const entries = typedEntries<Entry>(`wholesale.${kind}`);

  return {
    of: (partyId: string) => entries.read().find((entry) => entry.partyId === partyId),
    /** What was typed for one party is another's. */
    rename: (partyId: string, toId: string) =>
      entries.change((entry) => (entry.partyId === partyId ? { ...entry, partyId: toId } : entry)),
    /**
     * Keeps what stands on the screen, but nothing without a party, nor once it is saved. Answers what saves it: an entry
     * whose answer was lost or is late keeps its id, through a reload too, so that it is not booked twice.
     */
    useKeep({ partyId, blocks, form, cartons, lots, id: typedId }: Entry, empty: Form) {
      const queryClient = useQueryClient();
      const sentId = useRef(typedId);
      useEffect(() => {
        if (!partyId) return;
        const others = entries.read().filter((entry) => entry.partyId !== partyId);
        const hasGoods = [blocks, cartons, lots].some((goods) => goods?.length);
        // Other goods than those that were sent.
        if (!hasGoods) sentId.current = undefined;
        const entry = { partyId, blocks, form, cartons, lots, id: sentId.current };
        entries.write(hasGoods || !isSame(form, empty) ? [...others, entry] : others);
      }, [partyId, blocks, form, cartons, lots, empty]);

      return async <Saved>(formId: string, post: (id: string) => Promise<Saved>): Promise<Saved> => {
        const id = (sentId.current ??= formId);
        entries.change((entry) => (entry.partyId === partyId ? { ...entry, id } : entry));
        try {
          return await entries.save(id, post);
        } catch (error) {
          // A refusal may mean that prices have changed. Without an answer, the same entry must go out again.
          if (!isNetworkError(error)) void queryClient.invalidateQueries({ queryKey: ['ws'] });
          // Something else was saved under that id. The clerk is told so, and told again if this waits meanwhile.
          if (isApiErrorCode(error, 'ID_CONFLICT')) sentId.current = undefined;
          throw error;
        }
      };
    },
  };
}
