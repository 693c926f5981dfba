import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import type { SupplierKind } from '@mirvo/domain/suppliers.ts';
import { collection } from '#core/collection.ts';
import { matchOf } from '#core/searchSources.ts';
import type { ShopContext } from '#core/shopContext.ts';

export interface StoredSupplier extends Supplier {
  createdAt: string;
}

/** Suppliers of goods, karigars and job workers. Their accounts are in `supplierLedger`. */
export const suppliers = collection<StoredSupplier>('suppliers', { what: 'supplier', indexes: ['kind'] });

export const supplierView = ({ createdAt, ...supplier }: StoredSupplier): Supplier => supplier;

/** How those of some kinds show among the results of a search. */
export const findSuppliers = (shop: ShopContext, text: string, limit: number, kinds: readonly SupplierKind[]) =>
  suppliers
    .list(shop, {
      where: { kind: { in: kinds } },
      search: { text, in: ['name', 'phone', 'gstin'] },
      orderBy: 'name',
      limit,
    })
    .map(({ id, name, city, phone, gstin, kind }) => ({
      id,
      title: name,
      subtitle: city ?? phone,
      status: kind,
      match: matchOf(text, name, phone, gstin),
    }));
