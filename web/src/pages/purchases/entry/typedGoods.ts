import { todayIst } from '@mirvo/domain/dates.ts';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { typedEntries } from '#platform/typedEntries.ts';
import { randomUuid } from '#platform/uuid.ts';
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
  /** Under which it is booked. */
  id?: string;
}

/** Goods that were typed and not saved are there again when their page is opened, until their person starts afresh. */
export function typedGoods<Values extends GoodsValues>(kind: 'receipt' | 'order') {
  type Start = GoodsStart<Values>;
  const entries = typedEntries<Start>(`purchases.${kind}`);

  /** The last that was typed for this order and supplier or, where none is asked for, for any. */
  const waitingFor = ({ supplierId, orderId }: Start) =>
    entries.read().findLast((typed) => typed.orderId === orderId && (!supplierId || typed.supplierId === supplierId));

  return {
    useStart(given: Start) {
      const anew = (): Start => ({ ...given, id: randomUuid() });
      const [start, setStart] = useState(() => (given.id ? given : (waitingFor(given) ?? anew())));
      return { start, startAfresh: () => setStart(anew()) };
    },

    /** Keeps what stands there when the page is left. Answers what saves it and what forgets it. */
    useKeep(start: Start, { values, ...parties }: Pick<Start, 'supplierId' | 'locationId'> & { values: Values }) {
      const [key] = useState(entries.ownKey);
      const id = useRef(start.id ?? '');
      const [untyped] = useState(start.typed ? undefined : values);
      const isBegun = values.blocks.length > 0 && values !== untyped;
      /** What is in the books by now, or has nothing to do there. */
      const settled = useRef<Values>(undefined);
      const settle = () => void (settled.current = values);

      const keep = useEffectEvent(() => {
        const others = entries.read(key).filter((typed) => typed.id !== id.current);
        // What is finished tomorrow is received tomorrow.
        const date = values.date === todayIst() ? undefined : values.date;
        const entry = { ...start, ...parties, id: id.current, typed: { ...values, date } };
        entries.write(isBegun && values !== settled.current ? [...others, entry] : others, key);
      });
      // Not with each digit: a long bill takes too long to write.
      useEffect(() => {
        window.addEventListener('pagehide', keep);
        return () => {
          window.removeEventListener('pagehide', keep);
          keep();
        };
      }, []);

      async function save<Saved>(post: (id: string) => Promise<Saved>): Promise<Saved> {
        try {
          const saved = await entries.save(id.current, post);
          settle();
          return saved;
        } catch (error) {
          // Something else was saved under that id, and its person is told what.
          if (isApiErrorCode(error, 'ID_CONFLICT')) {
            settle();
            id.current = randomUuid();
          }
          throw error;
        }
      }
      return { isBegun, save, forget: settle };
    },
  };
}
