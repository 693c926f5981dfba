import type { ShopAnswer, ShopLines } from '@mirvo/domain/api/shop.ts';
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { completeShop } from './completeShop.ts';
import { apiGet } from './http.ts';

export const fetchShop = async () => completeShop(await apiGet<ShopAnswer>('/shops/current'));

/** Any change to the shop refreshes the key ['shop']. */
export const currentShopQuery = queryOptions({
  queryKey: ['shop', 'current'],
  queryFn: fetchShop,
  staleTime: 300_000,
});

export const useCurrentShop = () => useQuery(currentShopQuery);

/** Nothing while the shop is loading. */
export const useCurrentShopLines = (): ShopLines | undefined => useCurrentShop().data?.settings.lines;

/** A test that drops items of a business line which the shop does not run. All pass until the shop has loaded. */
export function useShopLineFilter(): (item: { line?: BusinessLine }) => boolean {
  const lines = useCurrentShopLines();
  return useCallback(({ line }) => !line || !lines || lines[line], [lines]);
}
