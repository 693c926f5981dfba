import { correctClock, now } from '@mirvo/domain/dates.ts';
import { deviceStorage } from './storage.ts';

const CLOCK_KEY = 'mirvo.clock';
/** A server tells whole seconds, and its answer takes a moment. */
const PRECISION_MS = 2000;

/**
 * A device's own clock may be days off, and the date on a bill may not. So the device goes by the clock of the shop's server,
 * `date` being the header of an answer that has just come.
 */
export function followShopClock(date: string | null): void {
  const shopTime = Date.parse(date ?? '');
  if (!Number.isFinite(shopTime)) return;
  if (Math.abs(shopTime - now()) > PRECISION_MS) correctClock(shopTime - Date.now());
  deviceStorage.set(CLOCK_KEY, `${now() - Date.now()} ${shopTime}`);
}

/** For a start without the server. A clock that stands before the time last seen there has been reset meanwhile. */
export function restoreShopClock(): void {
  const [lag = 0, seen = 0] = (deviceStorage.get(CLOCK_KEY) ?? '').split(' ').map(Number);
  correctClock(Math.max(lag, seen - Date.now()) || 0);
}
