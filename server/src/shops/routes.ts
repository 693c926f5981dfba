/*
 * Serves the creation, reading and editing of a shop. Profile and settings have separate routes,
 * but both kinds of settings change go through saveSettings, which logs the changed keys and
 * saves. A profile edit can lead there too, when a GSTIN appears or disappears.
 */
import {
  createShopRequest,
  saveSettingsRequest,
  saveShopRequest,
  type Shop,
  type ShopSettings,
} from '@mirvo/domain/api/shop.ts';
import { isValidMobile } from '@mirvo/domain/identifiers.ts';
import { requireUser } from '#auth/users.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { get, publicRoute, put } from '#core/route.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { createShop, gstModeFor } from './createShop.ts';

publicRoute('POST', '/shops', { body: createShopRequest }, (request) =>
  createShop(request.server, requireUser(request), request.body),
);

get('/shops/current', { right: 'anyStaff' }, ({ shop }) => shop.profile);

function saveSettings(shop: ShopContext, changes: Partial<ShopSettings>): Shop {
  const before = shop.settings;
  const after = withChanges(before, changes);
  const keys = changedKeys(before, after);
  if (keys.length) audit(shop, 'SETTINGS_EDIT', { keys }, { before, after });
  return shop.saveProfile({ settings: after });
}

put('/shops/current', { right: ['settings', 'edit'], body: saveShopRequest }, ({ shop, body }) => {
  // The settings are left out so that the comparison and the audit entry cover the profile alone.
  const { settings: _settings, ...before } = shop.profile;
  const after = withChanges(before, body);
  // Moving on in the setup is saved but leaves no audit entry.
  if (changedKeys(before, after).some((key) => key !== 'setupStep'))
    audit(shop, 'SHOP_EDIT', {}, { entityId: shop.id, before, after });
  shop.saveProfile(body);
  // Until they have one of their own, the owner is told of things at the shop's number.
  const owner = staffMembers.first(shop, { where: { isOwner: true } });
  // Compares with the phone from before the save: an owner whose number already differs keeps it,
  // and an invalid new number is not passed on.
  if (owner?.phone === before.phone && isValidMobile(after.phone ?? ''))
    staffMembers.update(shop, owner.id, { phone: after.phone });
  // A corrected GSTIN changes nothing, and a composition dealer charges no GST with or without one.
  const changesMode = !before.gstin !== !after.gstin && shop.settings.gstMode !== 'COMPOSITION';
  // Runs after the profile is saved and writes its own SETTINGS_EDIT entry.
  return changesMode ? saveSettings(shop, { gstMode: gstModeFor(after) }) : shop.profile;
});

put('/shops/current/settings', { right: ['settings', 'edit'], body: saveSettingsRequest }, ({ shop, body }) => {
  // Whoever was not sent the word sends back none.
  if (!shop.special('seeCost')) delete body.priceCodeWord;
  // Keeps the rules in order of their start, whatever order they were sent in.
  const footwearGstRules = body.footwearGstRules?.toSorted((a, b) => a.from.localeCompare(b.from));
  return saveSettings(shop, { ...body, footwearGstRules });
});
