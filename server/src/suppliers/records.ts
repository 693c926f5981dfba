import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { collection } from '#core/collection.ts';

export interface StoredSupplier extends Supplier {
  createdAt: string;
}

/** Suppliers of goods, karigars and job workers. Their accounts are in `supplierLedger`. */
export const suppliers = collection<StoredSupplier>('suppliers', { what: 'supplier', indexes: ['kind'] });

export const supplierView = ({ createdAt, ...supplier }: StoredSupplier): Supplier => supplier;
