import type { PaperShop } from '../shop.ts';
import type { Paper } from '../typist.ts';

export function stock({ oxford, boot, godown }: PaperShop): Paper[] {
  const count = (...pairs: number[]) => oxford.variants.map(({ variantId }, at) => ({ variantId, qty: pairs[at] }));
  return [
    {
      name: 'a correction in the godown',
      at: `/stock/${oxford.id}`,
      keys: '{press Correct stock}{look}{to Location}{ArrowDown}\n4\t5\t6{press Save}',
      books: [['/stock/set', { locationId: godown.id, cells: count(4, 5, 6) }]],
    },
    {
      name: 'a correction',
      at: `/stock/${oxford.id}`,
      keys: '{press Correct stock}41\t52\t63{press Save}',
      books: [['/stock/set', { cells: count(41, 52, 63) }]],
    },
    {
      name: 'opening stock',
      at: '/stock/opening',
      keys: '{to Add article}4505\t12\t10\t8{press Save 3 sizes}',
      books: [['/stock/set', { cells: count(12, 10, 8) }]],
    },
    {
      name: 'a transfer',
      at: '/transfers/new',
      keys: '4505{ArrowDown}\t12\t10\t8{press Send now}',
      books: [['/transfers', { lines: [{ articleId: oxford.id, sizes: { 7: 12, 8: 10, 9: 8 } }] }]],
    },
    {
      name: 'a revised MRP',
      at: `/stock/${boot.id}`,
      keys: '{press Revise MRP}1200\n',
      books: [['/articles/:id/mrp', { mrp: 1200_00 }]],
    },
    {
      name: 'a new article',
      at: '/stock/new',
      keys: '{to Article name}Loafer\tLF-1\tformal{press Next}{press Next}{to Other colour}Cherry\ncherry\nTan\n{press Next}{to MRP per pair}999\t{press Next}{press Save}',
      books: [
        [
          '/articles',
          { name: 'Loafer', articleNo: 'LF-1', colours: [{ name: 'Cherry' }, { name: 'Tan' }], mrp: 999_00 },
        ],
      ],
    },
    {
      name: 'a count',
      at: '/stock/audit',
      keys: `{press Start a count}{press Start}{to Scanner or type barcode}${oxford.pair('7').barcode}\n${oxford.pair('8').barcode}\n`,
      books: [
        ['/stock-audits', {}],
        ['/stock-audits/:id/scans', { scans: [{ barcode: oxford.pair('7').barcode }] }],
        ['/stock-audits/:id/scans', { scans: [{ barcode: oxford.pair('8').barcode }] }],
      ],
    },
  ];
}
