import { type SaveSupplierRequest, saveSupplierRequest, type Supplier } from '@mirvo/domain/api/suppliers.ts';
import { audit } from '#core/audit.ts';
import { ShopContext } from '#core/shopContext.ts';
import { keepEarlierPapers } from '#gst/inward.ts';
import { suppliers, supplierView } from './records.ts';

export function saveSupplier(shop: ShopContext, request: SaveSupplierRequest): Supplier {
  const { id, ...fields } = saveSupplierRequest.parse(request);
  const before = id ? suppliers.get(shop, id) : undefined;
  const after = before
    ? suppliers.update(shop, before.id, { ...fields, kind: before.kind })
    : suppliers.add(shop, { ...fields, createdAt: shop.now });
  if (before && (before.gstin !== after.gstin || before.stateCode !== after.stateCode))
    keepEarlierPapers(shop, before, after);
  audit(
    shop,
    before ? 'SUPPLIER_EDIT' : 'SUPPLIER_CREATE',
    { kind: after.kind, name: after.name },
    { entityId: after.id, before, after },
  );
  return supplierView(after);
}
