import type {
  PinSignInRequest,
  ShopSession,
  ShopSessionRequest,
  StaffSignIn,
  TokenPair,
} from '@mirvo/domain/api/auth.ts';
import type { LoginRecord, Staff } from '@mirvo/domain/api/staff.ts';
import { toIstTime } from '@mirvo/domain/dates.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';
import { refuseAfterCommit, type AfterCommit } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import type { ErrorCode } from '#core/errorCodes.ts';
import { refusal } from '#core/refusal.ts';
import type { PublicRequest } from '#core/route.ts';
import { staffMembers } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { accessTokens, findCaller, refreshTokens } from '#core/tokens.ts';
import { alertAtSignIn } from '#push/signInAlerts.ts';
import { checkPin } from '#staff/pins.ts';
import { addDevice, findDevice, ownView, requireDevice } from './devices.ts';
import { membershipsOf } from './users.ts';

type Reason = NonNullable<LoginRecord['reason']>;

export const logins = collection<LoginRecord>('logins');

const REFUSAL_CODES: Record<Reason, ErrorCode> = {
  BAD_PIN: 'LOGIN_FAILED',
  NO_STAFF: 'LOGIN_FAILED',
  LOCKED: 'PIN_LOCKED',
  DEVICE_NOT_ALLOWED: 'DEVICE_NOT_ALLOWED',
  OUTSIDE_HOURS: 'OUTSIDE_LOGIN_HOURS',
};

/** Hours whose start is later than their end run through midnight. */
function barredBy({ permissions }: Staff, kind: DeviceKind, now: Date): Reason | null {
  if (!permissions.devices.includes(kind)) return 'DEVICE_NOT_ALLOWED';
  const { loginFrom: from, loginTo: to } = permissions;
  if (!from || !to) return null;
  const time = toIstTime(now);
  return (from <= to ? time >= from && time <= to : time >= from || time <= to) ? null : 'OUTSIDE_HOURS';
}

interface Attempt {
  server: ShopServer;
  shop: Scope;
  staff: Staff | undefined;
  deviceKind: DeviceKind;
}

function note({ server, shop, staff, deviceKind }: Attempt, reason: Reason | null): void {
  // One wrong PIN is a slip of the finger; every other refusal is worth the owner's look.
  const suspicious = reason !== null && reason !== 'BAD_PIN';
  logins.add(shop, {
    at: server.now().toISOString(),
    staffName: staff?.name ?? null,
    deviceKind,
    success: reason === null,
    reason,
    suspicious,
  });
}

function turnAway(attempt: Attempt, reason: Reason): AfterCommit {
  note(attempt, reason);
  if (attempt.staff && (reason === 'LOCKED' || reason === 'OUTSIDE_HOURS'))
    alertAtSignIn(attempt.server, attempt.shop, reason, attempt.staff.name);
  const hours = { from: attempt.staff?.permissions.loginFrom, to: attempt.staff?.permissions.loginTo };
  return refuseAfterCommit(refusal(REFUSAL_CODES[reason], reason === 'OUTSIDE_HOURS' ? hours : undefined));
}

function letIn(attempt: Attempt, staff: Staff, deviceId: string): StaffSignIn {
  note(attempt, null);
  const ids = { shopId: attempt.shop.id, staffId: staff.id, deviceId };
  return {
    staff,
    accessToken: accessTokens.issue(attempt.server, ids),
    refreshToken: refreshTokens.issue(attempt.server, ids),
  };
}

export function signInWithPin(server: ShopServer, request: PinSignInRequest): StaffSignIn | AfterCommit {
  const { shop, device } = requireDevice(server.db, request.deviceId, request.deviceSecret);
  const staff = staffMembers.find(shop, request.staffId);
  const attempt = { server, shop, staff, deviceKind: device.kind };
  if (!staff?.active) return turnAway(attempt, 'NO_STAFF');
  const pin = checkPin(shop, staff.id, request.pin, server.now());
  if (pin !== 'RIGHT') return turnAway(attempt, pin === 'LOCKED' ? 'LOCKED' : 'BAD_PIN');
  const barred = barredBy(staff, device.kind, server.now());
  return barred ? turnAway(attempt, barred) : letIn(attempt, staff, device.id);
}

/** Opens a shop for a signed-in person, and registers the device unless it already belongs to that shop. */
export function openShopSession(request: PublicRequest<ShopSessionRequest>): ShopSession | AfterCommit {
  const { server, body } = request;
  const membership = membershipsOf(request).find(({ shop }) => shop.id === body.shopId);
  if (!membership) throw refusal('FORBIDDEN');
  const { shop, record } = membership;

  const found = findDevice(server.db, body.device.id, body.device.secret);
  const known = found?.shop.id === shop.id ? found.record : undefined;
  const { kind, name } = known ?? body.device;
  const attempt = { server, shop, staff: record, deviceKind: kind };
  const barred = barredBy(record, kind, server.now());
  if (barred) return turnAway(attempt, barred);

  const staff = staffMembers.update(shop, record.id, { googleLinked: true });
  if (known) return { ...letIn(attempt, staff, known.id), device: ownView(known) };
  const { device, secret } = addDevice(shop, kind, name);
  audit(
    { ...shop, staff, device, now: server.now().toISOString() },
    'DEVICE_REGISTER',
    { kind, name },
    { entityId: device.id },
  );
  return { ...letIn(attempt, staff, device.id), device: { ...ownView(device), secret } };
}

/**
 * The refresh token lives on instead of being replaced: two windows of one device share it, and an answer
 * lost on the shop's Wi-Fi must not sign the counter out.
 */
export function renewTokens(server: ShopServer, refreshToken: string): TokenPair {
  const ids = refreshTokens.holderOf(server, refreshToken);
  const caller = findCaller(server, ids);
  if (!ids || !caller || barredBy(caller.staff, caller.device.kind, server.now())) throw refusal('UNAUTHORIZED');
  return { accessToken: accessTokens.issue(server, ids), refreshToken: refreshTokens.issue(server, ids, refreshToken) };
}
