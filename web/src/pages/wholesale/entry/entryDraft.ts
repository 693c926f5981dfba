import type { CartonScan } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { sessionStore } from '#platform/session.ts';
import type { ArticleEntryBlock } from './blocks.ts';

/** What stands on a screen of new bills, orders or challans. Only a bill has cartons and lots. */
export interface TypedEntry<Form> {
  partyId: string;
  blocks: ArticleEntryBlock[];
  form: Form;
  cartons?: CartonScan[];
  lotIds?: string[] | null;
}

const staffId = () => sessionStore.getState().staff?.id;

/** Keeps an entry while its clerk looks at another page, such as the party's. It ends with its save. */
export function entryDraft<Form>() {
  let kept: { by: string | undefined; entry: TypedEntry<Form> } | null = null;
  return {
    /** What was typed last, unless the address names another party. */
    useTyped(): TypedEntry<Form> | null {
      const named = useSearchParams()[0].get('party');
      const [typed] = useState(() =>
        kept?.by === staffId() && (!named || named === kept?.entry.partyId) ? kept : null,
      );
      return typed?.entry ?? null;
    },
    useKeep({ partyId, blocks, form, cartons, lotIds }: TypedEntry<Form>): void {
      useEffect(() => {
        if (partyId) kept = { by: staffId(), entry: { partyId, blocks, form, cartons, lotIds } };
      }, [partyId, blocks, form, cartons, lotIds]);
    },
    /** The save may end after its page was left. */
    async until<Saved>(save: Promise<Saved>): Promise<Saved> {
      const saved = await save;
      kept = null;
      return saved;
    },
  };
}
