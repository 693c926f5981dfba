import { offlineStore } from '#platform/offlineStore.ts';
import type { UsedSerial } from './kinds.ts';
import { offlineKey, type OfflineScope } from './scope.ts';

/**
 * The number that an online save takes, written down before the request leaves. If no answer comes, because the
 * network fails or the window is reloaded, the document may or may not be booked: the number stays its own, and
 * the documents after it count on from there.
 */
export interface NumberClaim extends UsedSerial {
  /** Null once the server is known not to have the document, and the number only waits to be voided. */
  id: string | null;
  booked: boolean;
}

/** Booked claims matter only while their cart may still be on some window's screen. */
const KEPT_CLAIMS = 20;

const claimsKey = (scope: OfflineScope, kind: string) => offlineKey(`claims.${kind}`, scope);

export async function readClaims(scope: OfflineScope, kind: string): Promise<NumberClaim[]> {
  return (await offlineStore.get<NumberClaim[]>(claimsKey(scope, kind))) ?? [];
}

/** For a job of the write queue. */
export async function changeClaims(
  scope: OfflineScope,
  kind: string,
  change: (claims: NumberClaim[]) => NumberClaim[],
): Promise<NumberClaim[]> {
  const claims = change(await readClaims(scope, kind)).slice(-KEPT_CLAIMS);
  await offlineStore.put(claimsKey(scope, kind), claims);
  return claims;
}
