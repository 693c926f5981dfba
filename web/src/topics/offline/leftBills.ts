import { useQuery } from '@tanstack/react-query';
import { isApiErrorCode } from '#platform/apiError.ts';
import { findStored } from '#platform/offlineStore.ts';
import { fetchDeviceStaff } from '#platform/pairing.ts';
import { sessionStore } from '#platform/session.ts';
import { readOfflineShop } from './invoices.ts';
import { findOutboxKind } from './kinds.ts';
import { useOfflineState } from './offlineState.ts';
import { changeOutboxEntry } from './outbox.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope, offlineKey, scopeOf, type OfflineScope } from './scope.ts';

export interface LeftBill {
  scope: OfflineScope;
  entry: OutboxEntry;
  /** Unless it is the shop of today. */
  shopName: string | undefined;
  /** It had arrived after all, and only its answer was lost. */
  booked?: boolean;
}

/** Only a server of the bill's own shop can tell. */
async function withServerWord(left: LeftBill): Promise<LeftBill> {
  const booked = await findOutboxKind(left.entry.kind)?.findBooked?.(left.entry);
  return { ...left, booked: Boolean(booked) };
}

/** A device that works in another shop meanwhile sends its bills when it comes back, unless it has been removed there. */
async function isYetToSend(scope: OfflineScope): Promise<boolean> {
  const others = Object.entries(sessionStore.getState().otherShops ?? {});
  const device = others.find(([id, device]) => scopeOf({ shop: { id }, device }) === scope)?.[1];
  if (!device) return false;
  return fetchDeviceStaff(device).then(
    () => true,
    (error: unknown) => !isApiErrorCode(error, 'DEVICE_INVALID'),
  );
}

/**
 * The unsent bills of pairings that have ended. No server takes them any more, so somebody has to enter them again. A shop
 * whose server was lost goes on under another id, so they are shown in whichever shop the device is now.
 */
async function findLeftBills(online: boolean): Promise<LeftBill[]> {
  const { shop, tokens } = sessionStore.getState();
  const ending = offlineKey('outbox', '' as OfflineScope);
  const outboxes = await findStored<OutboxEntry[]>(`.${ending}`);
  const left = outboxes.map(async ({ key, value }) => {
    const scope = key.slice(0, -ending.length) as OfflineScope;
    const bills = value.filter(({ status }) => status !== 'BOOKED');
    if (scope === currentScope() || bills.length === 0 || (await isYetToSend(scope))) return [];
    const name = (await readOfflineShop(scope))?.name;
    const shopName = name === shop?.name ? undefined : name;
    return bills.map((entry) => ({ scope, entry, shopName }));
  });
  const bills = (await Promise.all(left)).flat();
  return tokens && online ? Promise.all(bills.map(withServerWord)) : bills;
}

export const LEFT_BILLS = ['offline', 'left'];

/** They stay in sight while the server is away, and it is asked about them when it comes back. */
export function useLeftBills(): LeftBill[] | undefined {
  const online = useOfflineState((state) => state.online);
  return useQuery({ queryKey: [...LEFT_BILLS, online], queryFn: () => findLeftBills(online) }).data;
}

export const forgetLeftBill = ({ scope, entry }: LeftBill) => changeOutboxEntry(scope, entry.id, () => null);
