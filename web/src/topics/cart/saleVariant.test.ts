/*
 * Checks that loadSaleVariant replaces both sticker prices of a clearance article, 1200_00 and
 * 1000_00, with its clearance price of 700_00.
 */
import { expect, it, vi } from 'vitest';
import { loadSaleVariant } from './saleVariant.ts';

vi.mock('#topics/footwear/api.ts', () => ({
  fetchArticleRun: async () => ({
    article: { status: 'CLEARANCE', clearancePrice: 700_00 },
    rows: [{ colour: 'Black', cells: [{ variantId: 'v1', mrp: 1200_00, oldMrp: 1000_00 }] }],
  }),
}));

it('prices a clearance pair from the stock grid as a scan of it would', async () => {
  expect(await loadSaleVariant('a1', 'v1')).toMatchObject({ mrp: 700_00, oldMrp: 700_00 });
});
