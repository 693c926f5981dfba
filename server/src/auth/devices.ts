/*
 * Registers the devices of a shop, gives each a series for its bill numbers, and proves them later
 * by id and secret. A device comes in through addDevice, which pairDevice calls once a code from
 * makePairingCode has been redeemed. Removal only makes the record inactive, which is enough for
 * findDevice to pass it over while its series stays taken.
 */
import type {
  Device,
  PairingCode,
  PairingCodeRequest,
  PairingResult,
  PairRequest,
  SessionShop,
  ShopDevice,
} from '@mirvo/domain/api/auth.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import type { Database, Scope } from '#core/database.ts';
import { counters, movesOf } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { PublicRequest } from '#core/route.ts';
import { digest, newSecret, randomCode, sameSecret } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { devices, shops } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { tokenStore } from '#core/tokens.ts';
import { alertAtSignIn } from '#push/signInAlerts.ts';
import { limitedGuess } from './attempts.ts';

/**
 * Sets both the life of the stored code and the minutes told to whoever asked for it.
 */
const PAIRING_MINUTES = 10;
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';
const SERIES_LETTERS: Record<DeviceKind, string> = { DESKTOP: 'C', TABLET: 'T', PHONE: 'M' };

/**
 * Kept apart from the device records, so that those can be listed and written to the audit without
 * a digest.
 */
export const deviceSecrets = collection<{ id: string; digest: string }>('deviceSecrets');

const pairings = tokenStore<{ shopId: string; askedBy: Staff; kind: DeviceKind; name: string }>(
  'pairings',
  PAIRING_MINUTES * 60_000,
);

export function sessionShop(shop: Scope): SessionShop {
  const { id, name, code, settings } = shops.get(shop, shop.id);
  return { id, name, code, language: settings.language };
}

/** A series of bill numbers that no device has, and none has had: removed ones stay on the list. C1, and D1 after a move. */
function newSeries(shop: Scope, kind: DeviceKind): string {
  const counted = counters.list(shop).map(({ id }) => id.split('/')[0]);
  // Both sources are needed: a device may not have counted a bill yet, and a series that
  // renewSeries took off its device is left only in the counters.
  const taken = new Set([...counted, ...devices.distinct(shop, 'seriesCode')]);
  // Each move shifts the letter by one and wraps after Z: a desktop goes from C to D after one
  // move, a tablet from T to A after seven.
  const letter = LETTERS.charAt((LETTERS.indexOf(SERIES_LETTERS[kind]) + movesOf(shop)) % LETTERS.length);
  let count = 1;
  while (taken.has(`${letter}${count}`)) count++;
  return `${letter}${count}`;
}

/** For a shop that takes the place of a lost one, whose last bills are in no backup. */
export function renewSeries(shop: Scope): void {
  // Each new series is stored before the next is sought, so two desktops after one move get D1 and
  // D2, not D1 twice.
  for (const { id, kind } of devices.list(shop)) devices.update(shop, id, { seriesCode: newSeries(shop, kind) });
}

export function addDevice(server: ShopServer, shop: Scope, kind: DeviceKind, name: string) {
  const seriesCode = newSeries(shop, kind);
  const device = devices.add(shop, {
    kind,
    name,
    seriesCode,
    active: true,
    lastSeenAt: null,
    pairedOn: toIstDate(server.now()),
  });
  // Only the digest is stored. The caller must pass the secret on now, as it cannot be read back
  // later.
  const secret = newSecret();
  deviceSecrets.put(shop, { id: device.id, digest: digest(secret) });
  return { device, secret };
}

export const ownView = ({ id, kind, name, seriesCode }: ShopDevice): Omit<Device, 'secret'> => ({
  id,
  kind,
  name,
  seriesCode: seriesCode ?? null,
});

/** The active device that these credentials prove, in whichever shop it stands. */
export function findDevice(db: Database, id = '', secret = ''): { shop: Scope; record: ShopDevice } | undefined {
  // The credentials name no shop, so the id is looked up in all of them and the digest decides
  // which record is meant.
  return devices
    .acrossShops(db, { id, active: true })
    .find(({ shop }) => sameSecret(digest(secret), deviceSecrets.find(shop, id)?.digest ?? ''));
}

export function requireDevice(db: Database, id: string | undefined, secret: string | undefined) {
  const found = findDevice(db, id, secret);
  if (!found) throw refusal('DEVICE_INVALID');
  return { shop: found.shop, device: found.record };
}

export function makePairingCode(shop: ShopContext, { kind, name }: PairingCodeRequest): PairingCode {
  const shopCode = shop.profile.code;
  const code = randomCode('0123456789', 6);
  // pairDevice builds the same shop code, slash and digits to find this entry, so the two formats
  // must change together.
  pairings.issue(shop.server, { shopId: shop.id, askedBy: shop.staff, kind, name }, `${shopCode}/${code}`);
  audit(shop, 'PAIRING_CODE', { kind, name }, { entity: 'device' });
  return { shopCode, code, expiresInMinutes: PAIRING_MINUTES };
}

export function pairDevice(request: PublicRequest<PairRequest>): PairingResult {
  const { server, body } = request;
  const token = `${body.shopCode}/${body.code}`;
  // An unknown or expired code counts as a failed guess for the address. Kind and name come from
  // what the shop asked for, not from the device that pairs.
  const { shopId, askedBy, kind, name } = limitedGuess(request, refusal('PAIRING_INVALID'), () =>
    pairings.holderOf(server, token),
  );
  // The lookup leaves the code in place, so it is revoked here, or it would pair a second device.
  pairings.revoke(server, token);

  // A public request has no shop context. The scope is put together from the code's shop, and the
  // audit entry names the person who asked for the code.
  const shop = { db: server.db, id: shopId };
  const { device, secret } = addDevice(server, shop, kind, name);
  audit(
    { ...shop, staff: askedBy, device, now: server.now().toISOString() },
    'DEVICE_PAIR',
    { kind, name },
    { entityId: device.id },
  );
  alertAtSignIn(server, shop, 'NEW_DEVICE', name);
  return { shop: sessionShop(shop), device: { ...ownView(device), secret } };
}

export function removeDevice(shop: ShopContext, id: string): ShopDevice {
  // Removing the device in use would shut out the very session that asks for it.
  if (id === shop.device.id) throw refusal('IN_USE');
  const before = devices.get(shop, id);
  const after = devices.update(shop, id, { active: false });
  shop.emit('shop.updated');
  // Removing a device a second time still answers with its record, but adds no further audit
  // entry.
  if (before.active)
    audit(shop, 'DEVICE_REMOVE', { name: after.name }, { action: 'DEVICE_EDIT', entityId: id, before, after });
  return after;
}
