import { logins } from '#auth/logins.ts';
import { OUTSIDE_BACKUPS } from '#backup/records.ts';
import { audit } from '#core/audit.ts';
import { tableNames } from '#core/database.ts';
import { counters } from '#core/numbering.ts';
import { postings } from '#core/once.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { replaceShopRecords } from '#core/shopDump.ts';
import { devices, shops, staffMembers } from '#core/shopRecords.ts';
import { categories, colours, defaultLocation, sizeScales } from '#masters/records.ts';
import { reminderPlans } from '#messaging/settings.ts';
import { ownTexts } from '#messaging/templates.ts';
import { serverKeys, subscriptions } from '#push/records.ts';
import { invoices, voidedNumbers } from '#sales/records.ts';
import { pins } from '#staff/pins.ts';
import { uploads } from '#uploads/uploads.ts';
import { samples } from './records.ts';
import { announceNewBooks, SHARED_LISTS } from './seed.ts';

const SIGN_INS = [pins, logins, serverKeys, subscriptions];
const SETTINGS = [shops, categories, sizeScales, colours, ownTexts, reminderPlans];
/** With `postings` a practice bill that a device sends once more is known again, and does not block its outbox. */
const KEPT = [...OUTSIDE_BACKUPS, ...SHARED_LISTS, ...SIGN_INS, ...SETTINGS, counters, postings, voidedNumbers];

/** What the owner has since made their own stays: a salesman who can sign in, a godown that became the main place. */
function removeAdditions(shop: ShopContext, addedIds: string[]): void {
  const signingIn = staffMembers.list(shop).filter(({ hasPin, email }) => hasPin || email);
  const adopted = new Set([...signingIn, defaultLocation(shop)].map(({ id }) => id));
  for (const id of addedIds.filter((added) => !adopted.has(added)))
    for (const list of SHARED_LISTS) list.remove(shop, id);
}

/**
 * Documents count from 1 again. A device's bills do not: it remembers its serial, and prints the next one offline. So the
 * tax return is told what became of the numbers of its practice bills.
 */
function restartDocumentNumbers(shop: ShopContext): void {
  const ofDevices = devices.distinct(shop, 'seriesCode');
  for (const { series, fyCode, serial, number, date } of invoices.list(shop, { where: { series: { in: ofDevices } } }))
    voidedNumbers.add(shop, { series, fyCode, serial, number, date, reason: 'Practice bill' });
  for (const { id } of counters.list(shop)) {
    const [series = '', year] = id.split('/');
    if (year && !ofDevices.includes(series)) counters.remove(shop, id);
  }
}

/** Empties the books of a shop that holds sample data, with whatever was entered there for practice. */
export function clearSample(shop: ShopContext): void {
  const sample = samples.find(shop, shop.id);
  if (!sample) throw refusal('NOT_DEMO_SHOP');
  const logo = uploads.find(shop, shop.profile.logoFile);

  restartDocumentNumbers(shop);
  replaceShopRecords(shop, logo ? [[uploads.name, logo]] : [], KEPT);
  removeAdditions(shop, sample.addedIds);
  // As good as new, so no earlier return was filed from its books.
  shop.saveProfile({ lastDayClosed: null, createdAt: shop.now });
  audit(shop, 'DEMO_CLEAR', { tables: tableNames().length - KEPT.length });
  announceNewBooks(shop);
}
