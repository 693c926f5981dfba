import { refusal, type Refusal } from '#core/refusal.ts';
import type { PublicRequest } from '#core/route.ts';
import type { ShopServer } from '#core/shopServer.ts';

const MAX_FAILURES = 10;
const WINDOW_MS = 60_000;

const failures = new WeakMap<ShopServer, { address: string; at: number }[]>();

/** Lets one address guess at a code only so often. `guess` answers undefined for a wrong one. */
export function limitedGuess<T>(
  { server, address }: PublicRequest<unknown>,
  wrong: Refusal,
  guess: () => T | undefined,
): T {
  const now = server.now().getTime();
  const recent = (failures.get(server) ?? []).filter((failure) => now - failure.at < WINDOW_MS);
  if (recent.filter((failure) => failure.address === address).length >= MAX_FAILURES)
    throw refusal('TOO_MANY_REQUESTS');
  const result = guess();
  if (result !== undefined) return result;
  failures.set(server, [...recent, { address, at: now }]);
  throw wrong;
}
