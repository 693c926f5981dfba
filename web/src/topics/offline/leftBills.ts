import type { LeftInvoiceRequest, SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { useQuery } from '@tanstack/react-query';
import { isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { knowsAdditions } from '#platform/booksState.ts';
import { apiPost } from '#platform/http.ts';
import { findStored } from '#platform/offlineStore.ts';
import { fetchDeviceStaff } from '#platform/pairing.ts';
import { sessionStore } from '#platform/session.ts';
import { fetchShop } from '#platform/shop.ts';
import { readOfflineShop, SAVE_OPTIONS } from './invoices.ts';
import { findOutboxKind } from './kinds.ts';
import { useOfflineState } from './offlineState.ts';
import { changeOutboxEntry } from './outbox.ts';
import { type OutboxEntry, outboxOrder } from './outboxEntry.ts';
import { currentScope, offlineKey, scopeOf, type OfflineScope } from './scope.ts';
import { refusalOf } from './sync.ts';

export interface LeftBill {
  scope: OfflineScope;
  entry: OutboxEntry;
  /** Unless it is the shop of today. */
  shopName: string | undefined;
  /** It had arrived after all, and only its answer was lost. */
  booked?: boolean;
  /** What sends it as it was printed, if the server that is there now takes it. */
  request?: LeftInvoiceRequest;
}

const isPrinted = (body: Partial<SaveInvoiceRequest>): body is LeftInvoiceRequest => body.proposedSerial !== undefined;

function requestOf({ scope, entry }: LeftBill, shopIds: readonly string[]): LeftInvoiceRequest | undefined {
  const [shopId = ''] = scope.split('.');
  const series = entry.number.split('/').at(-3);
  const printed = [entry.body, entry.bodyOnceGone ?? {}].find(isPrinted);
  if (!printed || !series || !shopIds.includes(shopId)) return undefined;
  // Whoever sends it after that has been told of the other one.
  return { ...printed, shopId, series, isAnother: entry.error === 'BILL_TYPED_IN' };
}

/** Only a server of the bill's own shop can tell, or one that has taken that shop over. */
async function withServerWord(left: LeftBill, shopIds: readonly string[]): Promise<LeftBill> {
  const booked = await findOutboxKind(left.entry.kind)?.findBooked?.(left.entry);
  return { ...left, booked: Boolean(booked), request: booked ? undefined : requestOf(left, shopIds) };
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
 * The unsent bills of pairings that have ended. A shop whose server was lost goes on under another id, so they are shown in
 * whichever shop the device is now. Those that it does not take have to be entered again.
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
  const bills = (await Promise.all(left)).flat().toSorted((a, b) => outboxOrder(a.entry, b.entry));
  if (!tokens || !online || bills.length === 0) return bills;
  const { id, formerIds = [] } = await fetchShop();
  const shopIds = knowsAdditions() ? [id, ...formerIds] : [];
  return Promise.all(bills.map((bill) => withServerWord(bill, shopIds)));
}

export const LEFT_BILLS = ['offline', 'left'];

/** They stay in sight while the server is away, and it is asked about them when it comes back. */
export function useLeftBills(): LeftBill[] | undefined {
  const online = useOfflineState((state) => state.online);
  return useQuery({ queryKey: [...LEFT_BILLS, online], queryFn: () => findLeftBills(online) }).data;
}

export const forgetLeftBill = ({ scope, entry }: LeftBill) => changeOutboxEntry(scope, entry.id, () => null);

/** Sends them as they were printed, and answers how many were booked. What is refused stays, with the reason. */
export async function sendLeftBills(bills: LeftBill[]): Promise<number> {
  let booked = 0;
  for (const { scope, entry, request } of bills) {
    if (!request) continue;
    const refused = await apiPost('/sales/invoices/left', request, SAVE_OPTIONS).then(
      () => null,
      (error: unknown) => {
        if (isOutcomeUnknown(error)) throw error;
        return refusalOf(error, entry);
      },
    );
    await changeOutboxEntry(scope, entry.id, (latest) => refused && { ...latest, ...refused });
    if (!refused) booked++;
  }
  return booked;
}
