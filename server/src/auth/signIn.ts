/*
 * Decides whether a person may start working in a shop, and issues the tokens if so. A sign-in
 * comes either by PIN on a paired device or by shop choice with a user token; both build an
 * attempt, check it against the staff member's terms and end in letIn or turnAway, which note the
 * outcome. Renewal skips those steps and relies on the ids that the refresh token stands for.
 */
import { randomUUID } from 'node:crypto';
import type {
  PinSignInRequest,
  ShopSession,
  ShopSessionRequest,
  StaffSignIn,
  TokenPair,
} from '@mirvo/domain/api/auth.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { refuseAfterCommit, type AfterCommit } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import type { ErrorCode } from '#core/errorCodes.ts';
import { refusal } from '#core/refusal.ts';
import type { PublicRequest } from '#core/route.ts';
import { staffMembers } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { barredBy, type SignInRefusal } from '#core/signInTerms.ts';
import { accessTokens, findCaller, lastSignOut, refreshTokens } from '#core/tokens.ts';
import { checkPin } from '#staff/pins.ts';
import { addDevice, findDevice, ownView, requireDevice } from './devices.ts';
import { noteAttempt, type Attempt } from './logins.ts';
import { membershipsOf } from './users.ts';

/**
 * A wrong PIN and an unknown or inactive member of staff share LOGIN_FAILED, so the answer doesn't
 * tell which of the two it was.
 */
const REFUSAL_CODES: Record<SignInRefusal, ErrorCode> = {
  BAD_PIN: 'LOGIN_FAILED',
  NO_STAFF: 'LOGIN_FAILED',
  LOCKED: 'PIN_LOCKED',
  DEVICE_NOT_ALLOWED: 'DEVICE_NOT_ALLOWED',
  OUTSIDE_HOURS: 'OUTSIDE_LOGIN_HOURS',
};

/**
 * The refusal is returned and not thrown, so that the attempt noted here is committed before the
 * caller is refused. Callers must return this value as their own result.
 */
function turnAway(attempt: Attempt, reason: SignInRefusal): AfterCommit {
  noteAttempt(attempt, reason);
  // An attempt may have no staff member, as with NO_STAFF, hence the optional chaining. The hours
  // go out with OUTSIDE_HOURS alone.
  const hours = { from: attempt.staff?.permissions.loginFrom, to: attempt.staff?.permissions.loginTo };
  return refuseAfterCommit(refusal(REFUSAL_CODES[reason], reason === 'OUTSIDE_HOURS' ? hours : undefined));
}

function letIn(attempt: Attempt, staff: Staff, deviceId: string): StaffSignIn {
  noteAttempt(attempt, null);
  const since = lastSignOut(attempt.shop, staff.id);
  // Both tokens carry the same ids, with a fresh signIn for this one sign-in and the staff
  // member's last sign-out as it stood now.
  const ids = { shopId: attempt.shop.id, staffId: staff.id, deviceId, signIn: randomUUID(), since };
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
  // Whatever is neither RIGHT nor LOCKED counts as a bad PIN. The device and hours are checked
  // after this, so those reasons are told only to someone who knows the PIN.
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
  // A device that belongs to another shop counts as unknown here and is registered anew for this
  // one.
  const known = found?.shop.id === shop.id ? found.record : undefined;
  // For a known device the stored kind wins over the one in the request, so the terms are checked
  // against what was registered.
  const { kind, name } = known ?? body.device;
  const attempt = { server, shop, staff: record, deviceKind: kind };
  const barred = barredBy(record, kind, server.now());
  if (barred) return turnAway(attempt, barred);

  const staff = staffMembers.update(shop, record.id, { googleLinked: true });
  if (known) return { ...letIn(attempt, staff, known.id), device: ownView(known) };
  const { device, secret } = addDevice(server, shop, kind, name);
  audit(
    { ...shop, staff, device, now: server.now().toISOString() },
    'DEVICE_REGISTER',
    { kind, name },
    { entityId: device.id },
  );
  // The secret goes out with a newly added device; a known one has just proved that it holds its
  // own.
  return { ...letIn(attempt, staff, device.id), device: { ...ownView(device), secret } };
}

/**
 * The refresh token lives on instead of being replaced: two windows of one device share it, and an answer
 * lost on the shop's Wi-Fi must not sign the counter out.
 */
export function renewTokens(server: ShopServer, refreshToken: string): TokenPair {
  const ids = refreshTokens.holderOf(server, refreshToken);
  if (!ids || !findCaller(server, ids)) throw refusal('UNAUTHORIZED');
  return { accessToken: accessTokens.issue(server, ids), refreshToken: refreshTokens.issue(server, ids, refreshToken) };
}
