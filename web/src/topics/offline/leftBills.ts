import { findStored } from '#platform/offlineStore.ts';
import { sessionStore } from '#platform/session.ts';
import { findOutboxKind } from './kinds.ts';
import { changeOutboxEntry } from './outbox.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope, offlineKey, type OfflineScope } from './scope.ts';

export interface LeftBill {
  scope: OfflineScope;
  entry: OutboxEntry;
  /** It had arrived after all, and only its answer was lost. */
  booked?: boolean;
}

/** Only a server of the bill's own shop can tell. */
async function withServerWord(left: LeftBill): Promise<LeftBill> {
  const booked = await findOutboxKind(left.entry.kind)?.findBooked?.(left.entry);
  return { ...left, booked: Boolean(booked) };
}

/** The unsent bills of pairings that have ended. No server takes them any more, so somebody has to enter them again. */
export async function findLeftBills(ofThisShop: boolean): Promise<LeftBill[]> {
  const ending = offlineKey('outbox', '' as OfflineScope);
  const shop = ofThisShop ? `${sessionStore.getState().shop?.id}.` : '';
  const outboxes = await findStored<OutboxEntry[]>(`.${ending}`);
  const bills = outboxes
    .map(({ key, value }) => ({ scope: key.slice(0, -ending.length) as OfflineScope, outbox: value }))
    .filter(({ scope }) => scope !== currentScope() && scope.startsWith(shop))
    .flatMap(({ scope, outbox }) => outbox.map((entry) => ({ scope, entry })))
    .filter(({ entry }) => entry.status !== 'BOOKED');
  return ofThisShop ? Promise.all(bills.map(withServerWord)) : bills;
}

export const forgetLeftBill = ({ scope, entry }: LeftBill) => changeOutboxEntry(scope, entry.id, () => null);
