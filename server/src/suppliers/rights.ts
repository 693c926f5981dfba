import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import type { Right } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** Supplier money is for those who work with purchases and may see cost. */
export const supplierMoney = (action: PermissionAction): Right => ({ all: [['purchases', action], 'seeCost'] });

/** An amount that is null for everybody else. */
export const ifCostSeen = (shop: ShopContext, amount: number | null): number | null =>
  shop.special('seeCost') ? amount : null;
