import { todayIst } from '@mirvo/domain/dates.ts';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { typedEntries } from '#platform/typedEntries.ts';
import { randomUuid } from '#platform/uuid.ts';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import type { PurchaseEntryBlock } from '../grid/entryBlocks.ts';

interface GoodsValues {
  date: string;
  blocks: PurchaseEntryBlock[];
}

/** What an entry of goods is filled with when it opens. */
export interface GoodsStart<Values = GoodsValues> extends Partial<GoodsValues> {
  supplierId?: string | null;
  locationId?: string | null;
  orderId?: string;
  /** What was typed over that before the page was left. */
  typed?: Partial<Values>;
  /** Where in the tab's history that was: Back and a reload lead there again, whatever else has changed. */
  place?: string;
  /** Under which it is booked. */
  id?: string;
}

function usePlace(): string {
  const { key, search } = useLocation();
  return key + search;
}

/** Goods that were typed and not saved are there again when their page is opened, until their person starts afresh. */
export function typedGoods<Values extends GoodsValues>(kind: 'receipt' | 'order') {
  type Start = GoodsStart<Values>;
  const entries = typedEntries<Start>(`purchases.${kind}`);

  /** Ids of what is in the books by now, or was cleared. */
  const ended = new Set<string>();

  /** What was typed in this place or, in a new one, the last for this order and supplier, or for any. */
  function findWaiting(place: string, { supplierId, orderId }: Start): Start | undefined {
    const waiting = entries.read().filter((typed) => typed.orderId === orderId);
    return (
      waiting.findLast((typed) => typed.place === place) ??
      waiting.findLast((typed) => !supplierId || typed.supplierId === supplierId)
    );
  }

  return {
    useStart(given: Start) {
      const place = usePlace();
      const anew = (): Start => ({ ...given, id: randomUuid() });
      const [start, setStart] = useState(() => (given.id ? given : (findWaiting(place, given) ?? anew())));
      return { start, startAfresh: () => setStart(anew()) };
    },

    /** Keeps what stands there when the page is left. Answers what saves it and what forgets it. */
    useKeep(start: Start, { values, ...parties }: Pick<Start, 'supplierId' | 'locationId'> & { values: Values }) {
      const place = usePlace();
      const hasSuppliers = useQuery(purchaseSuppliersQuery).data !== undefined;
      const [key] = useState(entries.ownKey);
      const id = useRef(start.id ?? '');
      const [untyped] = useState(start.typed ? undefined : values);
      const isBegun = values.blocks.length > 0 && values !== untyped;

      const keep = useEffectEvent(() => {
        const others = entries.read(key).filter((typed) => typed.id !== id.current);
        // What is finished tomorrow is received tomorrow.
        const date = values.date === todayIst() ? undefined : values.date;
        // Before the list has come, nobody is chosen.
        const supplierId = hasSuppliers ? parties.supplierId : start.supplierId;
        const entry = { ...start, ...parties, supplierId, id: id.current, place, typed: { ...values, date } };
        entries.write(isBegun && !ended.has(id.current) ? [...others, entry] : others, key);
      });
      // Not with each digit: a long bill takes too long to write.
      useEffect(() => {
        document.addEventListener('visibilitychange', keep);
        return () => {
          document.removeEventListener('visibilitychange', keep);
          keep();
        };
      }, []);

      async function save<Saved>(post: (id: string) => Promise<Saved>): Promise<Saved> {
        const sentId = id.current;
        try {
          const saved = await entries.save(sentId, post);
          ended.add(sentId);
          return saved;
        } catch (error) {
          // Something else was saved under that id, and its person is told what. This is another entry now.
          if (isApiErrorCode(error, 'ID_CONFLICT')) {
            id.current = randomUuid();
            entries.change((typed) => (typed.id === sentId ? { ...typed, id: id.current } : typed), key);
          }
          throw error;
        }
      }
      return { isBegun, save, forget: () => void ended.add(id.current) };
    },
  };
}
