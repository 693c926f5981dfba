import { randomUUID } from 'node:crypto';
import type { PurchaseDetailView, PurchaseLine, SavePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import type { SaveSupplierRequest, Supplier, SupplierLedgerView } from '@mirvo/domain/api/suppliers.ts';
import type { SizeQty } from '@mirvo/domain/purchasing.ts';
import type { ApiClient } from '#testing/apiClient.ts';
import { addArticle } from '#testing/arrange.ts';

type Bill = Partial<SavePurchaseRequest>;

/** A shop with a supplier on 30 days' credit and a black shoe in sizes 7 to 9, of which none is in stock. */
export async function arrangePurchasing(shop: ApiClient, supplierFields: Partial<SaveSupplierRequest> = {}) {
  const supplier = await shop.post<Supplier>('/suppliers', {
    name: 'Agra Shoe Works',
    creditDays: 30,
    ...supplierFields,
  });
  const shoe = await addArticle(shop, { stock: 0 });
  const line = (sizes: SizeQty, fields: Partial<PurchaseLine> = {}) => ({
    articleId: shoe.id,
    colour: 'Black',
    sizes,
    rate: 500_00,
    ...fields,
  });
  /** Four pairs of size 8 at ₹500, unless told otherwise: ₹2,100 with GST. */
  const bill = (fields: Bill = {}) => ({
    id: randomUUID(),
    supplierId: supplier.id,
    lines: [line({ 8: 4 })],
    ...fields,
  });
  return {
    supplier,
    shoe,
    line,
    bill,
    buy: (fields?: Bill) => shop.post<PurchaseDetailView>('/purchases', bill(fields)),
    owed: async () => (await shop.get<SupplierLedgerView>(`/suppliers/${supplier.id}/ledger`)).balances?.MONEY,
  };
}
