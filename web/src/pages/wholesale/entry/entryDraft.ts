import type { CartonScan, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { sendAs } from '#platform/attempts.ts';
import { sessionStore } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
import type { ArticleEntryBlock } from './blocks.ts';

/** What stands on a screen of new bills, orders or challans. Only a bill has cartons and lots. */
export interface TypedEntry<Form> {
  partyId: string;
  blocks: ArticleEntryBlock[];
  form: Form;
  cartons?: CartonScan[];
  lots?: OddSizeLot[] | null;
  /** Under which it was sent. */
  id?: string;
}

export type EntryDraft<Form> = ReturnType<typeof entryDraft<Form>>;

/** Keeps the goods typed for each party until they are saved, while their clerk looks at other pages or reloads this one. */
export function entryDraft<Form>(kind: 'bill' | 'order' | 'challan') {
  type Entry = TypedEntry<Form>;
  const isList = (stored: unknown): stored is Entry[] => Array.isArray(stored);
  const ownKey = () => `mirvo.wholesale.${kind}.${sessionStore.getState().staff?.id}`;
  /** The one typed last comes last. */
  function read(key = ownKey()): Entry[] {
    const stored = tabStorage.getJson(key);
    return isList(stored) ? stored : [];
  }
  const of = (partyId: string) => read().find((entry) => entry.partyId === partyId);

  return {
    of,
    /** What waits for the party that the address names, or else what was typed last. */
    useTyped(): Entry | null {
      const named = useSearchParams()[0].get('party');
      const [typed] = useState(() => (named ? of(named) : read().at(-1)) ?? null);
      return typed;
    },
    /** Nothing is kept without a party, nor once it is saved. */
    useKeep({ partyId, blocks, form, cartons, lots }: Entry): void {
      useEffect(() => {
        if (!partyId) return;
        const others = read().filter((entry) => entry.partyId !== partyId);
        const hasGoods = [blocks, cartons, lots].some((goods) => goods?.length);
        const entry = { partyId, blocks, form, cartons, lots, id: of(partyId)?.id };
        tabStorage.setJson(ownKey(), hasGoods ? [...others, entry] : others);
      }, [partyId, blocks, form, cartons, lots]);
    },
    /**
     * Saves an entry. One whose answer was lost keeps its id, through a reload too, so that it is not booked twice. The save
     * may end after its page was left, and with somebody else at the counter.
     */
    async save<Saved>(partyId: string, formId: string, post: (id: string) => Promise<Saved>): Promise<Saved> {
      const key = ownKey();
      const id = of(partyId)?.id ?? formId;
      const change = (changed: (entry: Entry) => Entry[]) =>
        tabStorage.setJson(
          key,
          read(key).flatMap((entry) => (entry.partyId === partyId ? changed(entry) : entry)),
        );
      change((entry) => [{ ...entry, id }]);
      try {
        const saved = await sendAs(id, () => post(id));
        change(() => []);
        return saved;
      } catch (error) {
        // Something else was saved under that id, and the clerk is told so.
        if (isApiErrorCode(error, 'ID_CONFLICT')) change((entry) => [{ ...entry, id: undefined }]);
        throw error;
      }
    },
  };
}
