import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { ProductionOrder } from '@mirvo/domain/api/production/orders.ts';
import type { AuditReview } from '@mirvo/domain/api/stockAudits.ts';
import type { TransferDetail } from '@mirvo/domain/api/transfers.ts';
import { expect } from 'vitest';
import { newId, NothingYet, type Step, type World } from './world.ts';

const randomSize = ({ pick, shoes }: World) => ({ shoe: pick(shoes), size: pick(['7', '8', '9']) });

async function damage(world: World): Promise<number> {
  const { shoe, size } = randomSize(world);
  const [from, to] = world.pick([['GOOD', 'DAMAGED'] as const, ['GOOD', 'SECONDS'] as const, ['DAMAGED', 'GOOD']]);
  const { variantId } = shoe.pair(size);
  await world.shop.post('/stock/rebucket', { ...newId(), variantId, qty: 1, from, to, reason: 'DEFECT' });
  return 0;
}

async function writeOff(world: World): Promise<number> {
  const { shoe, size } = randomSize(world);
  const bucket = world.pick(['DAMAGED', 'SECONDS']);
  await world.shop.post('/stock/write-off', { ...newId(), variantId: shoe.pair(size).variantId, qty: 1, bucket });
  return -1;
}

/** Pairs on the way are in no place of the shop. */
async function send(world: World): Promise<number> {
  const { shop, pick, places, transfers } = world;
  const { shoe, size } = randomSize(world);
  const [fromLocationId, toLocationId] = pick([places, places.toReversed()]);
  const qty = pick([1, 3]);
  const lines = [{ articleId: shoe.id, colour: 'Black', sizes: { [size]: qty } }];
  transfers.push(await shop.post<TransferDetail>('/transfers', { ...newId(), fromLocationId, toLocationId, lines }));
  return -qty;
}

async function arrive({ shop, chance, transfers }: World): Promise<number> {
  const next = transfers.shift();
  if (!next) throw new NothingYet();
  const { transfer, lines } = next;
  const lost = chance(0.3) ? 1 : 0;
  if (chance(0.2)) {
    await shop.post(`/transfers/${transfer.id}/cancel`, { reason: 'No van' });
    return transfer.pairs;
  }
  await shop.post(`/transfers/${transfer.id}/receive`, {
    note: 'Torn carton',
    lines: lines.map(({ id, qty }) => ({ lineId: id, qty: qty - lost })),
  });
  return transfer.pairs - lost;
}

async function countArticle(world: World): Promise<number> {
  const { shop, pick, places } = world;
  const { shoe, size } = randomSize(world);
  const { id } = newId();
  const scope = { kind: 'ARTICLES', articleIds: [shoe.id] };
  await shop.post('/stock-audits', { id, locationId: pick(places), scope });
  await shop.post(`/stock-audits/${id}/grid`, {
    cells: [{ variantId: shoe.pair(size).variantId, qty: pick([0, 3, 6]) }],
  });
  await shop.post(`/stock-audits/${id}/finish`, { missing: pick(['KEEP', 'KEEP', 'SHORT']) });
  const { totals } = await shop.get<AuditReview>(`/stock-audits/${id}/review`);
  return totals.excessPairs - totals.shortPairs;
}

async function produce(world: World): Promise<number> {
  const { shop, pick } = world;
  const { shoe, size } = randomSize(world);
  const [good, seconds] = [pick([2, 4]), pick([0, 1, 2])];
  const made = { articleId: shoe.id, grid: [{ colour: 'Black', sizes: { [size]: good + seconds } }] };
  const { order } = await shop.post<{ order: ProductionOrder }>('/production/orders', { ...newId(), ...made });
  await shop.post(`/production/orders/${order.id}/finish`, {
    lines: [{ colour: 'Black', size, good, seconds, rejected: 0 }],
    overheadPaise: (good + seconds) * 450_00,
  });
  const { article } = await shop.get<ArticleStock>(`/articles/${shoe.id}`);
  expect(article.cost, 'cost of a pair just made, good or not').toBe(450_00);
  return good + seconds;
}

/** What happens to pairs besides buying and selling. */
export const STOCK_STEPS: Record<string, Step> = {
  damage: { take: damage },
  writeOff: { take: writeOff },
  send: { take: send },
  arrive: { take: arrive },
  countArticle: { weight: 0.5, take: countArticle },
  produce: { weight: 0.5, take: produce },
};
