import { createShopRequest, saveSettingsRequest, saveShopRequest } from '@mirvo/domain/api/shop.ts';
import { requireUser } from '#auth/users.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { get, publicRoute, put } from '#core/route.ts';
import { createShop } from './createShop.ts';

publicRoute('POST', '/shops', { body: createShopRequest }, (request) =>
  createShop(request.server, requireUser(request), request.body),
);

get('/shops/current', { right: 'anyStaff' }, ({ shop }) => shop.profile);

put('/shops/current', { right: ['settings', 'edit'], body: saveShopRequest }, ({ shop, body }) => {
  const { settings: _settings, ...before } = shop.profile;
  const after = withChanges(before, body);
  if (changedKeys(before, after).some((key) => key !== 'setupStep'))
    audit(shop, 'SHOP_EDIT', {}, { entityId: shop.id, before, after });
  return shop.saveProfile(body);
});

put('/shops/current/settings', { right: ['settings', 'edit'], body: saveSettingsRequest }, ({ shop, body }) => {
  const before = shop.settings;
  // Whoever was not sent the word sends back none.
  if (!shop.special('seeCost')) delete body.priceCodeWord;
  const footwearGstRules = body.footwearGstRules?.toSorted((a, b) => a.from.localeCompare(b.from));
  const after = withChanges(before, { ...body, footwearGstRules });
  const keys = changedKeys(before, after);
  if (keys.length) audit(shop, 'SETTINGS_EDIT', { keys }, { before, after });
  return shop.saveProfile({ settings: after });
});
