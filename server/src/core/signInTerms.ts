import type { LoginRecord, Staff } from '@mirvo/domain/api/staff.ts';
import { toIstTime } from '@mirvo/domain/dates.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';

export type SignInRefusal = NonNullable<LoginRecord['reason']>;

/** Why this person may not be signed in on this kind of device now. Hours whose start is later than their end run through midnight. */
export function barredBy({ permissions }: Staff, kind: DeviceKind, now: Date): SignInRefusal | null {
  if (!permissions.devices.includes(kind)) return 'DEVICE_NOT_ALLOWED';
  const { loginFrom: from, loginTo: to } = permissions;
  if (!from || !to) return null;
  const time = toIstTime(now);
  return (from <= to ? time >= from && time <= to : time >= from || time <= to) ? null : 'OUTSIDE_HOURS';
}
