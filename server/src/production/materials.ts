/*
 * Keeps the list of raw materials and changes their stock through moves. Quantities are in
 * thousandths of the material's unit. Creating, opening and adjusting never write a new quantity
 * to the record themselves: they hand a signed quantity to moveMaterial, then read the material
 * again for the answer. Editing changes descriptive fields and leaves the quantity alone.
 */
import {
  type MaterialAdjustRequest,
  type MaterialFields,
  type MaterialOpeningRequest,
  type MaterialView,
  type NewMaterialRequest,
  newMaterialRequest,
  type RawMaterial,
} from '@mirvo/domain/api/production/materials.ts';
import { materialValue } from '@mirvo/domain/production.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { suppliers } from '#suppliers/records.ts';
import { namedMoney, postingDate } from './checks.ts';
import { materialMoves, materials, type StoredMaterial } from './records.ts';
import { moveMaterial } from './store.ts';
import { moveRow } from './views.ts';

const LEDGER_LENGTH = 500;

/**
 * Works out low on each read. Without a limit the threshold is 0, so a material with stock or with
 * none is not low, and an inactive one never is.
 */
function describe(material: StoredMaterial): RawMaterial {
  return { ...material, low: material.active && material.qtyMilli < (material.lowQtyMilli ?? 0) };
}

export const listMaterials = (shop: ShopContext, active = true): RawMaterial[] =>
  materials.list(shop, { where: { active }, orderBy: 'name' }).map(describe);

export const materialView = (shop: ShopContext, id: string): MaterialView => ({
  material: describe(materials.get(shop, id)),
  moves: materialMoves.list(shop, { where: { materialId: id }, newestFirst: true, limit: LEDGER_LENGTH }).map(moveRow),
});

/**
 * On an edit the material's own id is left out of the search, so it may keep its name. The match
 * ignores case.
 */
function checkFields(shop: ShopContext, { name, supplierId }: MaterialFields, ownId?: string): void {
  if (materials.first(shop, { where: { name: { sameText: name }, id: { not: ownId } } }))
    throw refusal('MATERIAL_NAME_TAKEN', { name });
  if (supplierId) suppliers.get(shop, supplierId);
}

export function createMaterial(shop: ShopContext, request: NewMaterialRequest): RawMaterial {
  const { openingQtyMilli, openingRate = 0, ...fields } = newMaterialRequest.parse(request);
  checkFields(shop, fields);
  // Starts at zero so that the opening quantity enters as a move and the ledger adds up to the
  // stock.
  const { id, name } = materials.add(shop, { ...fields, qtyMilli: 0, stockValue: 0, avgCost: 0 });
  audit(
    shop,
    'MASTER_CREATE',
    { entity: 'material', name },
    { action: 'MATERIAL_CREATE', entity: 'material', entityId: id },
  );
  if (openingQtyMilli) openMaterialStock(shop, id, { qtyMilli: openingQtyMilli, rate: openingRate });
  shop.emit('material.changed');
  return describe(materials.get(shop, id));
}

export function updateMaterial(shop: ShopContext, id: string, fields: MaterialFields): RawMaterial {
  const before = materials.get(shop, id);
  checkFields(shop, fields, id);
  // Stored quantities carry no unit of their own, so changing it with 5000 in stock would turn 5
  // square feet into 5 kilograms.
  if (fields.unit !== before.unit && before.qtyMilli !== 0) throw refusal('MATERIAL_UNIT_LOCKED');
  const after = materials.update(shop, id, fields);
  audit(
    shop,
    'MASTER_EDIT',
    { entity: 'material', name: after.name },
    { action: 'MATERIAL_EDIT', entity: 'material', entityId: id, before, after },
  );
  shop.emit('material.changed');
  return describe(after);
}

export function openMaterialStock(shop: ShopContext, id: string, { qtyMilli, rate }: MaterialOpeningRequest): void {
  const { name, unit } = materials.get(shop, id);
  // An opening must be the first move, so a material that was ever moved is refused even when its
  // stock is back at 0.
  if (materialMoves.count(shop, { where: { materialId: id } }) > 0) throw refusal('MATERIAL_HAS_MOVES');
  const value = materialValue(qtyMilli, rate && namedMoney(shop, rate));
  moveMaterial(shop, { date: shop.today }, { materialId: id, type: 'OPENING', qtyMilli, value });
  audit(shop, 'MATERIAL_OPENING', { name, qtyMilli, unit }, { entityId: id });
}

export function adjustMaterial(shop: ShopContext, id: string, request: MaterialAdjustRequest): RawMaterial {
  const { countedMilli, diffMilli = 0, reason, note } = request;
  const material = materials.get(shop, id);
  // A count wins over a difference, and a count of 0 is valid. With 29_000 in stock, counting
  // 30_000 books +1000.
  const qtyMilli = countedMilli === undefined ? diffMilli : countedMilli - material.qtyMilli;
  if (qtyMilli === 0) throw refusal('MATERIAL_QTY_INVALID');
  moveMaterial(shop, { date: postingDate(shop, request.date), note }, { materialId: id, type: 'ADJUST', qtyMilli });
  const why = [reason.toLowerCase(), note].filter(Boolean).join(', ');
  audit(shop, 'MATERIAL_ADJUST', { name: material.name, qtyMilli, unit: material.unit, reason: why }, { entityId: id });
  return describe(materials.get(shop, id));
}
