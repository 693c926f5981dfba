import { pairsForSale } from '@mirvo/domain/footwear.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useCurrentShop } from '#platform/shop.ts';

/** For whatever offers pairs that leave the shop. Like the scans, it goes by the stock of the main location. */
export function usePairsForSale() {
  const { defaultLocation, isLoading } = useLookupMasters();
  const settings = useCurrentShop().data?.settings;
  const forSale = (inStock: number) => pairsForSale(inStock, settings);
  return { forSale, needsStock: forSale(0) === 0, locationId: defaultLocation?.id, isLoading };
}
