import type { DemoStatus } from '@mirvo/domain/api/dashboard.ts';
import { articles } from '#articles/records.ts';
import { logFailure } from '#core/chores.ts';
import { dayBook, openingBalances } from '#core/dayBook.ts';
import { dayCloses } from '#core/dayCloses.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { customers } from '#customers/records.ts';
import { brands, locations, setRatios } from '#masters/records.ts';
import { materials } from '#production/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { planAccounts } from './month/accounts.ts';
import { planAfterSales } from './month/afterSales.ts';
import { planCounter } from './month/counter.ts';
import { planCustomers } from './month/customers.ts';
import { planIncentives } from './month/incentives.ts';
import { planOffers } from './month/offers.ts';
import { planProduction } from './month/production.ts';
import { planPurchases } from './month/purchases.ts';
import { planRepair } from './month/repair.ts';
import { planStock } from './month/stock.ts';
import { planWholesale } from './month/wholesale.ts';
import { samples } from './records.ts';
import { openSample } from './sample.ts';

/** The owner's own lists, which the sample adds to. Clearing takes only its additions out of them. */
export const SHARED_LISTS = [staffMembers, brands, locations, setRatios];

/** Clearing wipes the books whole, so sample data never goes in beside anything real. A bill needs an article. */
const isEmpty = (shop: ShopContext) =>
  [articles, customers, suppliers, materials, dayBook, openingBalances, dayCloses].every(
    (records) => records.count(shop) === 0,
  );

/** The sample is added in one transaction, so nobody ever finds it running or half done. */
export function sampleStatus(shop: ShopContext): DemoStatus {
  const seeded = samples.find(shop, shop.id) !== undefined;
  return { status: seeded ? 'DONE' : 'IDLE', canSeed: isEmpty(shop), seeded, isDemo: seeded, canClear: seeded };
}

/** For a change of all the books at once: one event of a kind has each open screen read them again. */
export function announceNewBooks(shop: ShopContext): void {
  for (const event of ['shop.updated', 'stock.changed', 'invoice.created', 'hold.changed'] as const) shop.emit(event);
}

function liveTheMonth({ server, id, staff, device, profile, now }: ShopContext): void {
  // A unit of work of its own, whose hundreds of events are never announced.
  const unheard = { profile, events: new Map(), approvalNeeds: [] };
  const sample = openSample(new ShopContext(server, { shopId: id, staff, device }, unheard, new Date(now)));
  const { lines } = profile.settings;
  const plans = [
    planStock,
    planPurchases,
    planAccounts,
    ...(lines.retail ? [planOffers, planCounter, planAfterSales, planCustomers, planIncentives] : []),
    ...(lines.wholesale ? [planWholesale] : []),
    ...(lines.production ? [planProduction] : []),
    ...(lines.repair ? [planRepair] : []),
  ];
  for (const plan of plans) plan(sample);
  sample.live();
}

export function seedSample(shop: ShopContext): void {
  if (samples.find(shop, shop.id)) throw refusal('DEMO_ALREADY_SEEDED');
  if (!isEmpty(shop)) throw refusal('DEMO_SHOP_NOT_EMPTY');
  const listedIds = () => SHARED_LISTS.flatMap((list) => [...list.byId(shop).keys()]);
  const ownIds = new Set(listedIds());
  try {
    liveTheMonth(shop);
  } catch (error) {
    logFailure('Adding sample data', error);
    throw refusal('DEMO_SEED_FAILED');
  }
  samples.insert(shop, { id: shop.id, addedIds: listedIds().filter((id) => !ownIds.has(id)) });
  announceNewBooks(shop);
}
