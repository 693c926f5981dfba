import type { PaperShop } from '../shop.ts';
import type { Paper } from '../typist.ts';

export function production({ oxford, boot, leather, karigar, agra }: PaperShop): Paper[] {
  return [
    {
      name: 'an order',
      at: '/production/orders/new',
      keys: '{to Article}4505\t12\t10\t8{press Create order}',
      books: [['/production/orders', { articleId: oxford.id, grid: [{ sizes: { 7: 12, 8: 10, 9: 8 } }] }]],
    },
    {
      name: 'a bill for it',
      at: '/production/materials/purchase',
      keys: 'Agra Shoe Works\tM-1\t05-01-2026\t\tBlack leather\t5\t100{press Save purchase}',
      books: [
        [
          '/production/purchases',
          { supplierId: agra.id, billNo: 'M-1', lines: [{ materialId: leather.id, qtyMilli: 5000 }] },
        ],
      ],
    },
    {
      name: 'job work',
      at: '/production/jobwork/new',
      keys: 'Ramu\t{to Material}Black leather\t5{press Save challan}',
      books: [
        ['/production/job-work', { workerId: karigar.id, materials: [{ materialId: leather.id, qtyMilli: 5000 }] }],
      ],
    },
    {
      name: 'a material',
      at: '/production/materials',
      keys: '{press Add material}Thread\t\t\t5\n',
      books: [['/production/materials', { name: 'Thread', lowQtyMilli: 5000 }]],
    },
    {
      name: 'its stock',
      at: `/production/materials/${leather.id}`,
      keys: '{press Correct stock}90\n',
      books: [['/production/materials/:id/adjust', { countedMilli: 90_000 }]],
    },
    {
      name: 'a karigar',
      at: '/production/karigars',
      keys: '{press Add karigar}Mohan\t9855005555\n',
      books: [['/production/karigars', { name: 'Mohan', phone: '9855005555' }]],
    },
    {
      name: 'what a pair takes',
      at: `/production/bom/${boot.id}`,
      keys: '{press Add material}Black leather\t2{press Save BOM}',
      books: [['/production/boms/:id', { lines: [{ materialId: leather.id, qtyMilli: 2000 }] }]],
    },
  ];
}
