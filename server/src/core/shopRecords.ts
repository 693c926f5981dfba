import type { ShopDevice } from '@mirvo/domain/api/auth.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { collection } from './collection.ts';

/** Each shop's own record, under the shop's id. */
export const shops = collection<Shop>('shops', { what: 'shop' });

export const staffMembers = collection<Staff>('staff');

export const devices = collection<ShopDevice>('devices', { what: 'device' });
