import type { ReorderResult } from '@mirvo/domain/api/stockops.ts';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { FormSource } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { placeOrders, REORDER } from '../api.ts';
import { useGroupPosting } from '../kit/hooks.ts';
import { positiveSizes } from '../kit/runGrid.ts';
import type { OrderGroup } from './reorderList.ts';

export type OrdersMade = Required<{ [Part in keyof ReorderResult]: NonNullable<ReorderResult[Part]> }>;

/** Makes one purchase order for each group, one after the other. `onOrdered` hears of each group as soon as it is booked. */
export function useReorderOrders(onOrdered: (group: OrderGroup) => void, source: FormSource) {
  const queryClient = useQueryClient();
  const postGroup = useGroupPosting();
  const [made, setMade] = useState<OrdersMade | null>(null);

  async function makeReorderOrders(groups: readonly OrderGroup[]): Promise<void> {
    const result: OrdersMade = { orders: [], skipped: [] };
    try {
      for (const group of groups) {
        const { supplierId, wanted } = group;
        if (!supplierId || wanted.length === 0) continue;
        const items = wanted.map(({ articleId, colour, qty, rate }) => ({
          articleId,
          colour,
          sizes: positiveSizes(qty),
          rate: rate ?? undefined,
        }));
        // oxlint-disable-next-line no-await-in-loop -- A failure must stop the orders that follow.
        const answer = await postGroup(group.title, (id) => placeOrders({ id, supplierId, items }));
        result.orders.push(...answer.orders);
        result.skipped.push(...(answer.skipped ?? []));
        onOrdered(group);
      }
      setMade(result);
    } finally {
      if (result.orders.length > 0) setMade(result);
      // After a failure too, and before the buttons come back: what is now on order must be off the list.
      await queryClient.invalidateQueries({ queryKey: REORDER });
      void queryClient.invalidateQueries({ queryKey: ['purchase-orders'] });
    }
  }

  const { run, busy } = usePosting(makeReorderOrders, { source, refresh: [REORDER], endsForm: true });
  return { make: run, busy, made, dismiss: () => setMade(null) };
}
