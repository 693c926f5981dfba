import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import type { Right } from '#core/rights.ts';

/** Supplier money is for those who work with purchases and may see cost. */
export const supplierMoney = (action: PermissionAction): Right => ({ all: [['purchases', action], 'seeCost'] });
