import { randomUUID } from 'node:crypto';
import type { SignedInUser } from '@mirvo/domain/api/auth.ts';
import type { CreateShopRequest, Shop } from '@mirvo/domain/api/shop.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { audit } from '#core/audit.ts';
import { fingerprint, randomCode } from '#core/secrets.ts';
import { devices, shops, staffMembers } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { addBuiltInMasters } from '#masters/builtIn.ts';
import { newStaff } from '#staff/saveStaff.ts';

/** Read out across a counter, so without the letters and digits that look alike. */
function freeShopCode(server: ShopServer): string {
  const code = randomCode('ABCDEFGHJKMNPQRSTUVWXYZ23456789', 6);
  return shops.acrossShops(server.db, { code }).length ? freeShopCode(server) : code;
}

/**
 * Two letters leave room for the series, year and serial within a bill number's 16 characters. The shops of one owner
 * may bill under one GSTIN, so each has its own.
 */
function freePrefix({ db }: ShopServer, owner: SignedInUser, name: string): string {
  const own = staffMembers.acrossShops(db, { email: owner.email, isOwner: true });
  const taken = new Set(own.map(({ shop }) => shops.get(shop, shop.id).invoicePrefix ?? ''));
  const initials = (name.toUpperCase().match(/(?<![^\s-])[A-Z]/g) ?? []).slice(0, 2).join('');
  const others = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ', (letter) => (initials[0] ?? 'S') + letter);
  return [initials, ...others].find((prefix) => !taken.has(prefix)) ?? initials;
}

/** The client opens a new shop at once, so one that no device has opened is there because the answer was lost. */
function unopenedShop(server: ShopServer, { email }: SignedInUser, { name, phone, lines }: CreateShopRequest) {
  return shops
    .acrossShops(server.db, { name, phone })
    .find(
      ({ shop, record }) =>
        devices.count(shop) === 0 &&
        staffMembers.first(shop, { where: { email } }) &&
        fingerprint(record.settings.lines) === fingerprint(lines),
    )?.record;
}

/** A shop may not charge GST without a GSTIN. */
export const gstModeFor = ({ gstin }: Pick<Shop, 'gstin'>) => (gstin ? 'REGULAR' : 'UNREGISTERED');

export function createShop(server: ShopServer, user: SignedInUser, request: CreateShopRequest): Shop {
  const earlier = unopenedShop(server, user, request);
  if (earlier) return earlier;
  const { language, lines, ...profile } = request;
  const scope = { db: server.db, id: randomUUID() };
  const shop = shops.insert(scope, {
    id: scope.id,
    code: freeShopCode(server),
    ...profile,
    legalName: null,
    pan: null,
    address: null,
    city: null,
    pincode: null,
    email: null,
    logoFile: null,
    invoicePrefix: freePrefix(server, user, profile.name),
    setupStep: 0,
    createdAt: server.now().toISOString(),
    lastDayClosed: null,
    settings: {
      ...defaultShopSettings(),
      language,
      invoiceLanguage: language,
      lines,
      gstMode: gstModeFor(profile),
    },
  });
  const staff = staffMembers.insert(scope, {
    ...newStaff(user.name, 'OWNER'),
    isOwner: true,
    email: user.email,
    phone: profile.phone,
  });
  addBuiltInMasters(scope);
  audit({ ...scope, staff, now: shop.createdAt }, 'SHOP_CREATE', { name: shop.name }, { entityId: shop.id });
  return shop;
}
