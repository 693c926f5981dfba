import type { CartonScan, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useEffect, useRef } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { sendAs } from '#platform/attempts.ts';
import { sessionStore } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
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

/** Keeps what is typed for each party until it is saved, while their clerk looks at other pages or reloads this one. */
export function entryDraft<Form>(kind: 'bill' | 'order' | 'challan') {
  type Entry = TypedEntry<Form>;
  const isList = (stored: unknown): stored is Entry[] => Array.isArray(stored);
  const ownKey = () => `mirvo.wholesale.${kind}.${sessionStore.getState().staff?.id}`;
  function read(key = ownKey()): Entry[] {
    const stored = tabStorage.getJson(key);
    return isList(stored) ? stored : [];
  }
  const of = (partyId: string) => read().find((entry) => entry.partyId === partyId);
  const change = (changed: (entry: Entry) => Entry | [], key = ownKey()) =>
    tabStorage.setJson(key, read(key).flatMap(changed));

  return {
    of,
    /** What was typed for one party is another's. */
    rename: (partyId: string, toId: string) =>
      change((entry) => (entry.partyId === partyId ? { ...entry, partyId: toId } : entry)),
    /**
     * Keeps what stands on the screen, but nothing without a party, nor once it is saved. Answers what saves it: an entry
     * whose answer was lost or is late keeps its id, through a reload too, so that it is not booked twice. The save may end
     * after its page was left, and with somebody else at the counter.
     */
    useKeep({ partyId, blocks, form, cartons, lots, id: typedId }: Entry, empty: Form) {
      const sentId = useRef(typedId);
      useEffect(() => {
        if (!partyId) return;
        const others = read().filter((entry) => entry.partyId !== partyId);
        const hasGoods = [blocks, cartons, lots].some((goods) => goods?.length);
        // Other goods than those that were sent.
        if (!hasGoods) sentId.current = undefined;
        const entry = { partyId, blocks, form, cartons, lots, id: sentId.current };
        tabStorage.setJson(ownKey(), hasGoods || !isSame(form, empty) ? [...others, entry] : others);
      }, [partyId, blocks, form, cartons, lots, empty]);

      return async <Saved>(formId: string, post: (id: string) => Promise<Saved>): Promise<Saved> => {
        const key = ownKey();
        const id = (sentId.current ??= formId);
        change((entry) => (entry.partyId === partyId ? { ...entry, id } : entry), key);
        try {
          const saved = await sendAs(id, () => post(id));
          change((entry) => (entry.id === id ? [] : entry), key);
          return saved;
        } catch (error) {
          // Something else was saved under that id. The clerk is told so, and told again if this waits meanwhile.
          if (isApiErrorCode(error, 'ID_CONFLICT')) sentId.current = undefined;
          throw error;
        }
      };
    },
  };
}
