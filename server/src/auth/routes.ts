/*
 * Declares the endpoints for signing in and for managing devices, and hands nearly all the work to
 * imported handlers. There are two ways in: a review code gives a user token, which the my-shops
 * and shop-session routes need, while a paired device shows its id and secret and then takes a
 * staff PIN. Both end in an access token and a refresh token, which the refresh route renews. The
 * routes made with get, post and put name the right that the caller must hold.
 */
import {
  pairingCodeRequest,
  pairRequest,
  pinSignInRequest,
  refreshRequest,
  removeDeviceRequest,
  reviewSignInRequest,
  shopSessionRequest,
  type AuthConfig,
  type DeviceList,
  type DeviceStaff,
  type ShopChoice,
} from '@mirvo/domain/api/auth.ts';
import { refusal } from '#core/refusal.ts';
import { get, post, publicRoute, put } from '#core/route.ts';
import { devices, shops } from '#core/shopRecords.ts';
import { pinHolders } from '#staff/pins.ts';
import { makePairingCode, pairDevice, removeDevice, requireDevice, sessionShop } from './devices.ts';
import { logins } from './logins.ts';
import { openShopSession, renewTokens, signInWithPin } from './signIn.ts';
import { membershipsOf, signInWithReviewCode } from './users.ts';

publicRoute('GET', '/auth/config', {}, (): AuthConfig => ({
  googleClientId: '',
  googleDesktopClientId: '',
  reviewLogin: true,
  apps: {},
}));

/**
 * The return type never lets one handler stand behind three routes, as it promises no answer and
 * just throws.
 */
function googleIsNotSetUp(): never {
  throw refusal('GOOGLE_NOT_CONFIGURED');
}
publicRoute('POST', '/auth/google', {}, googleIsNotSetUp);
publicRoute('GET', '/auth/google/start', {}, googleIsNotSetUp);
publicRoute('POST', '/auth/google/result', {}, googleIsNotSetUp);

publicRoute('POST', '/auth/review', { body: reviewSignInRequest }, signInWithReviewCode);

publicRoute('GET', '/auth/my-shops', {}, (request): ShopChoice[] =>
  membershipsOf(request).map(({ shop, record }) => {
    // The role comes from the staff record, not from the shop, so one person can be listed with a
    // different role in each shop.
    const { id, name, code, city } = shops.get(shop, shop.id);
    return { id, name, code, city, role: record.role };
  }),
);

publicRoute('POST', '/auth/shop-session', { body: shopSessionRequest }, openShopSession);

publicRoute('POST', '/auth/pair', { body: pairRequest }, pairDevice);

publicRoute('GET', '/auth/device-staff', {}, ({ server, header }): DeviceStaff => {
  const { shop, device } = requireDevice(server.db, header('x-device-id'), header('x-device-secret'));
  // A member of staff whose permissions lack this kind of device is left out of the list.
  return {
    shop: sessionShop(shop),
    staff: pinHolders(shop, (staff) => staff.permissions.devices.includes(device.kind)),
  };
});

publicRoute('POST', '/auth/pin', { body: pinSignInRequest }, ({ server, body }) => signInWithPin(server, body));

publicRoute('POST', '/auth/refresh', { body: refreshRequest }, ({ server, body }) =>
  renewTokens(server, body.refreshToken),
);

get('/devices', { right: ['settings', 'view'] }, ({ shop }): DeviceList => ({
  devices: devices.list(shop),
  current: shop.device.id,
}));

post(
  '/devices/pairing',
  { right: { all: ['manageStaff', ['staff', 'create']] }, body: pairingCodeRequest },
  ({ shop, body }) => makePairingCode(shop, body),
);

put(
  '/devices/:id',
  { right: { all: ['manageStaff', ['settings', 'edit']] }, body: removeDeviceRequest },
  ({ shop, params }) => removeDevice(shop, params.id),
);

get('/audit/logins', { right: ['audit', 'view'] }, ({ shop }) => logins.list(shop, { newestFirst: true, limit: 100 }));
