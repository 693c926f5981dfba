import type { Shop } from '@mirvo/domain/api/shop.ts';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useCurrentShop } from '#platform/shop.ts';
import { readOfflineShop } from '#topics/offline/invoices.ts';

/** Fetched before the first screen is drawn, which would otherwise be drawn again with the shop's settings. */
export const shopSnapshotQuery = queryOptions({
  queryKey: ['offline', 'shop'],
  queryFn: () => readOfflineShop(),
  // The device's store may open only a moment after the page.
  refetchInterval: ({ state }) => !state.data && 250,
});

/** The shop as the server has it or, while that cannot be loaded, as this device last saw it. */
export function useShopOrSnapshot(): Shop | null {
  const shop = useCurrentShop().data;
  const snapshot = useQuery({ ...shopSnapshotQuery, enabled: !shop }).data;
  return shop ?? snapshot ?? null;
}
