import { randomUUID } from 'node:crypto';
import type { Karigar, SaveKarigarRequest } from '@mirvo/domain/api/production/karigars.ts';
import type { NewMaterialRequest, RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrder } from '@mirvo/domain/api/production/orders.ts';
import type { ApiClient } from './apiClient.ts';
import { addArticle } from './arrange.ts';

/** Unless told otherwise: 100 sq ft of leather at ₹100. */
export function addMaterial(api: ApiClient, fields: Partial<NewMaterialRequest> = {}): Promise<RawMaterial> {
  const leather = { name: 'Black leather', kind: 'UPPER', unit: 'SQFT', openingQtyMilli: 100_000, openingRate: 100_00 };
  return api.post('/production/materials', { ...leather, ...fields });
}

export async function addKarigar(api: ApiClient, fields: Partial<SaveKarigarRequest> = {}): Promise<Karigar> {
  return (await api.post<{ karigar: Karigar }>('/production/karigars', { name: 'Ramu', ...fields })).karigar;
}

/** Ten black pairs each of sizes 7 and 8. A pair takes 2 sq ft of leather, ₹30 of labour and ₹5 of overhead. */
export async function planOrder(api: ApiClient) {
  const article = await addArticle(api, { articleNo: 'OX-1', wsp: 500_00, stock: 0 });
  const leather = await addMaterial(api);
  await api.put(`/production/boms/${article.id}`, {
    lines: [{ materialId: leather.id, qtyMilli: 2000 }],
    labour: [{ stage: 'CUTTING', ratePaise: 30_00 }],
    overheadPaise: 5_00,
  });
  const { order } = await api.post<{ order: ProductionOrder }>('/production/orders', {
    id: randomUUID(),
    articleId: article.id,
    grid: [{ colour: 'Black', sizes: { 7: 10, 8: 10 } }],
  });
  return { article, leather, order };
}
