import type { LoginRecord, Staff } from '@mirvo/domain/api/staff.ts';
import { toIstTime } from '@mirvo/domain/dates.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';

export type SignInRefusal = NonNullable<LoginRecord['reason']>;

/** Hours whose start is later than their end run through midnight. */
export function isWithinHours({ permissions: { loginFrom: from, loginTo: to } }: Staff, now: Date): boolean {
  if (!from || !to) return true;
  const time = toIstTime(now);
  return from <= to ? time >= from && time <= to : time >= from || time <= to;
}

/** Why this person may not sign in on this kind of device now. */
export function barredBy(staff: Staff, kind: DeviceKind, now: Date): SignInRefusal | null {
  if (!staff.permissions.devices.includes(kind)) return 'DEVICE_NOT_ALLOWED';
  return isWithinHours(staff, now) ? null : 'OUTSIDE_HOURS';
}
