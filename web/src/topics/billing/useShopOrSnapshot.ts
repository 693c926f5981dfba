import type { Shop } from '@mirvo/domain/api/shop.ts';
import { useEffect, useState } from 'react';
import { useCurrentShop } from '#platform/shop.ts';
import { readOfflineShop } from '#topics/offline/invoices.ts';

/** The shop as the server has it or, while that cannot be loaded, as this device last saw it. */
export function useShopOrSnapshot(): Shop | null {
  const shop = useCurrentShop().data;
  const [snapshot, setSnapshot] = useState<Shop | null>(null);
  useEffect(() => {
    if (!shop) readOfflineShop().then(setSnapshot, () => setSnapshot(null));
  }, [shop]);
  return shop ?? snapshot;
}
