import type { LoginRecord, Staff } from '@mirvo/domain/api/staff.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';
import { refuseAfterCommit, type AfterCommit } from '#core/answers.ts';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { ShopServer } from '#core/shopServer.ts';
import type { SignInRefusal } from '#core/signInTerms.ts';
import { alertAtSignIn } from '#push/signInAlerts.ts';

export const logins = collection<LoginRecord>('logins');

/** Somebody who gives a PIN, or a linked account, as this person's. */
export interface Attempt {
  server: ShopServer;
  shop: Scope;
  staff: Staff | undefined;
  deviceKind: DeviceKind;
}

/** Writes the sign-in history, and alerts the owner to what cannot wait until they read it. */
export function noteAttempt({ server, shop, staff, deviceKind }: Attempt, reason: SignInRefusal | null): void {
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
  if (staff && (reason === 'LOCKED' || reason === 'OUTSIDE_HOURS')) alertAtSignIn(server, shop, reason, staff.name);
}

/** For a PIN that somebody who is signed in already got wrong: the owner's for an approval, or their own old one. */
export function refusePin(shop: ShopContext, staff: Staff, pin: 'WRONG' | 'LOCKED'): AfterCommit {
  const attempt = { server: shop.server, shop, staff, deviceKind: shop.device.kind };
  noteAttempt(attempt, pin === 'LOCKED' ? 'LOCKED' : 'BAD_PIN');
  return refuseAfterCommit(refusal(pin === 'LOCKED' ? 'PIN_LOCKED' : 'PIN_WRONG'));
}
