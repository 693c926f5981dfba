import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { collection } from '#core/collection.ts';

/** Suppliers of goods, karigars and job workers. Their accounts are in `supplierLedger`. */
export const suppliers = collection<Supplier>('suppliers', { what: 'supplier', indexes: ['kind'] });
