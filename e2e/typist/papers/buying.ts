import type { PaperShop } from '../shop.ts';
import type { Paper } from '../typist.ts';

export function buying({ agra, oxford, boot }: PaperShop): Paper[] {
  const lines = [{ articleId: oxford.id, sizes: { 7: 12, 8: 10, 9: 8 } }];
  return [
    {
      name: 'a bill of two articles',
      at: '/purchases/new',
      keys: '{to Supplier}Agra Shoe Works\tB-78\t05-01-2026{to Add an article}4505\t12\t10\t8{to Add another article}12\t3\t4{Control+Enter}',
      books: [
        [
          '/purchases',
          {
            supplierId: agra.id,
            billNo: 'B-78',
            billDate: '2026-01-05',
            lines: [...lines, { articleId: boot.id, sizes: { 8: 3, 9: 4 } }],
          },
        ],
      ],
    },
    {
      name: 'the first bill of a supplier',
      at: '/purchases/new',
      keys: '{press Add supplier}Agra Two\t9855001111\nB-77\t05-01-2026{to Add an article}4505\t12\t10\t8{Control+Enter}',
      books: [
        ['/suppliers', { name: 'Agra Two', phone: '9855001111' }],
        ['/purchases', { billNo: 'B-77', billDate: '2026-01-05', lines }],
      ],
    },
    {
      name: 'an article that nobody has',
      at: `/purchases/new?supplier=${agra.id}`,
      keys: '{to Add an article}9999\t12\t10\t8{Control+Enter}',
      books: [],
      shows: '9999',
    },
    {
      name: 'a return',
      at: '/purchases/returns/new',
      keys: 'Agra Shoe Works\n4505\t2\t1\t3{press Save debit note}',
      books: [['/purchase-returns', { lines: [{ articleId: oxford.id, sizes: { 7: 2, 8: 1, 9: 3 } }] }]],
    },
    {
      name: 'a bill of one article',
      at: `/purchases/new?supplier=${agra.id}`,
      keys: '{to Add an article}4505\t12\t10\t8{Control+Enter}',
      books: [['/purchases', { lines }]],
    },
    {
      name: 'a colour that has its row already',
      at: `/purchases/new?supplier=${agra.id}`,
      keys: '{to Add an article}4505\t1\t2\t3{to Colour}black\t12\t10\t8{Control+Enter}',
      books: [['/purchases', { lines }]],
    },
    {
      name: 'an order, also of a new colour',
      at: `/purchase-orders/new?supplier=${agra.id}`,
      keys: '{to Add an article}4505\t12\t10\t8{to Colour}Maroon\t3\t4{Control+Enter}',
      books: [['/purchase-orders', { lines: [...lines, { colour: 'Maroon', sizes: { 7: 3, 8: 4 } }] }]],
    },
    {
      name: 'a payment',
      at: `/suppliers/${agra.id}`,
      keys: '{press Pay supplier}1500\t\t\t\tJanuary\n',
      books: [['/suppliers/:id/payments', { payments: [{ amount: 1500_00 }], note: 'January' }]],
    },
    {
      name: 'a supplier',
      at: '/suppliers',
      keys: '{press Add supplier}Kanpur Soles\t9855002222\t09aaaca1234b1z2\t\t\tKanpur\t12 Mall Road\t30\t2500\n',
      books: [
        ['/suppliers', { name: 'Kanpur Soles', stateCode: '09', address: '12 Mall Road', creditDays: 30 }],
        ['/suppliers/:id/opening', { amount: 2500_00 }],
      ],
    },
    {
      name: 'a scheme',
      at: '/suppliers/schemes',
      keys: '{press New scheme}Diwali\tAgra Shoe Works\t\t\t31-12-2099{to On buying}1500\t\t2.5\n',
      books: [['/supplier-schemes', { name: 'Diwali' }]],
    },
  ];
}
