import type { PinHolder } from '@mirvo/domain/api/auth.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';
import { hashPin, pinMatches } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { endSignIns } from '#core/tokens.ts';

const MAX_WRONG_PINS = 5;
const LOCK_MS = 15 * 60_000;

/** Apart from the staff records, so that no answer or audit line can carry a hash. */
export const pins = collection<{ id: string; hash: string; length: number; wrong: number; lockedUntil: number }>(
  'pins',
);

/** Whoever signed in with the old PIN is out. */
export function setPin(shop: ShopContext, staffId: string, pin: string): Staff {
  if (!/^\d{4,6}$/.test(pin)) throw refusal('PIN_FORMAT');
  if (pins.find(shop, staffId)) endSignIns(shop, staffId);
  pins.put(shop, { id: staffId, hash: hashPin(pin), length: pin.length, wrong: 0, lockedUntil: 0 });
  return staffMembers.update(shop, staffId, { hasPin: true });
}

/** Counts wrong PINs wherever they are typed, so the caller must commit before it refuses. */
export function checkPin(shop: Scope, staffId: string, pin: string, now: Date): 'RIGHT' | 'WRONG' | 'LOCKED' {
  const stored = pins.find(shop, staffId);
  if (!stored) return 'WRONG';
  if (stored.lockedUntil > now.getTime()) return 'LOCKED';
  const wrong = pinMatches(pin, stored.hash) ? 0 : stored.wrong + 1;
  if (wrong >= MAX_WRONG_PINS) {
    pins.update(shop, staffId, { wrong: 0, lockedUntil: now.getTime() + LOCK_MS });
    return 'LOCKED';
  }
  pins.update(shop, staffId, { wrong });
  return wrong === 0 ? 'RIGHT' : 'WRONG';
}

/** The active staff who have a PIN and pass the test. */
export function pinHolders(shop: Scope, test: (staff: Staff) => boolean): PinHolder[] {
  return staffMembers
    .list(shop, { where: { active: true } })
    .filter(test)
    .flatMap(({ id, name, role }) => {
      const pin = pins.find(shop, id);
      return pin ? [{ id, name, role, pinLength: pin.length }] : [];
    });
}
