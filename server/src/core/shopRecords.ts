import type { ShopDevice } from '@mirvo/domain/api/auth.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { collection } from './collection.ts';

/** Each shop's own record, under the shop's id. */
export const shops = collection<Shop>('shops', { what: 'shop' });

export const staffMembers = collection<Staff>('staff');

export interface StoredDevice extends ShopDevice {
  /** Missing from devices that joined before this was kept. */
  pairedOn?: string;
}

export const devices = collection<StoredDevice>('devices', { what: 'device' });
