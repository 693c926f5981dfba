import { now } from '@mirvo/domain/dates.ts';
import { useEffect, useRef } from 'react';
import { useSession } from '#platform/session.ts';
import { type SocketNews, useOnAnySocketEvent } from '#platform/socket.ts';
import { offlineState } from './offlineState.ts';
import { readOutbox } from './outbox.ts';
import { isToSend } from './outboxEntry.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { checkServerHealth } from './serverHealth.ts';
import { loadSnapshotTime, refreshOfflineData } from './snapshots.ts';
import { syncOutbox } from './sync.ts';

const TICK_MS = 20_000;
/** The first request over a network that has just come back often fails. */
const SECOND_LOOK_MS = 2000;
const SNAPSHOT_MAX_AGE_MS = 5 * 60_000;
const FOLLOW_EVERY_MS = 60_000;

let shownScope: OfflineScope | undefined;

/** Brings the screens up to date with the store, which other windows write as well. */
async function loadOutbox(): Promise<void> {
  const scope = currentScope();
  if (shownScope && shownScope !== scope) offlineState.getState().set({ outbox: [], lastSnapshot: null });
  shownScope = scope;
  await Promise.all([readOutbox(scope), loadSnapshotTime(scope)]);
}

/** Whatever fails in a tick is tried again by the next one. */
const leaveToNextTick = () => undefined;

let refreshingScope: OfflineScope | undefined;

/** Over a poor line a large catalogue comes later than the next tick. A second copy would only hold up the first. */
async function refreshOnce(): Promise<void> {
  const scope = currentScope();
  if (refreshingScope === scope) return;
  refreshingScope = scope;
  await refreshOfflineData().catch(leaveToNextTick);
  if (refreshingScope === scope) refreshingScope = undefined;
}

let look: (() => void) | undefined;

/** For whoever was kept waiting for an answer: finds out now whether the server is gone. */
export const lookForServer = () => look?.();

/** Checks the server, sends what waits and keeps the offline data fresh, until the returned function is called. */
export function watchConnection(): () => void {
  let stopped = false;

  async function tick(): Promise<void> {
    const loading = loadOutbox().catch(leaveToNextTick);
    const online = await checkServerHealth();
    if (stopped) return;
    offlineState.getState().set({ online });
    if (!online) return;

    await loading;
    const { outbox, lastSnapshot } = offlineState.getState();
    if (!stopped && outbox.some(isToSend)) await syncOutbox().catch(leaveToNextTick);
    // A stamp from the future means that the clock was put back.
    const stale = Math.abs(now() - (lastSnapshot ?? 0)) > SNAPSHOT_MAX_AGE_MS;
    if (!stopped && stale) await refreshOnce();
  }

  const onTick = () => void tick();
  let secondLook: ReturnType<typeof setTimeout> | undefined;
  const onOnline = () => {
    onTick();
    secondLook = setTimeout(onTick, SECOND_LOOK_MS);
  };
  const onOffline = () => offlineState.getState().set({ online: false });
  const timer = setInterval(onTick, TICK_MS);
  window.addEventListener('online', onOnline);
  window.addEventListener('offline', onOffline);
  onTick();
  look = onTick;

  return () => {
    stopped = true;
    if (look === onTick) look = undefined;
    clearInterval(timer);
    clearTimeout(secondLook);
    window.removeEventListener('online', onOnline);
    window.removeEventListener('offline', onOffline);
  };
}

/** Not each sale: the device counts what has left by itself. */
const CATALOGUE_EVENTS: readonly SocketNews[] = [
  'article.changed',
  'offers.changed',
  'shop.updated',
  'purchase.created',
  'transfer.changed',
];
const GAPS: readonly SocketNews[] = ['missed'];

/** Refreshes at once on such news; of many in a row, it then follows those of each minute together. */
function useFollow(news: readonly SocketNews[], refresh: () => Promise<void>): void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const followedAt = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);
  useOnAnySocketEvent((event, { atStart }) => {
    // A page that starts sees to its copy by itself.
    if (!news.includes(event) || atStart) return;
    clearTimeout(timer.current);
    timer.current = setTimeout(
      () => {
        followedAt.current = Date.now();
        refresh().catch(leaveToNextTick);
      },
      Math.max(0, followedAt.current + FOLLOW_EVERY_MS - Date.now()),
    );
  });
}

/** If the line breaks just after a change, customers would else hear the old price, or that new goods are sold out. */
function useFollowCatalogue(): void {
  useFollow(CATALOGUE_EVENTS, refreshOfflineData);
  // By itself, so that a line which comes and goes neither fetches the catalogue each time nor holds up a new price.
  useFollow(GAPS, refreshOnce);
}

/** For the layout, which is shown only while somebody is signed in and the counter is not locked. */
export function useWatchConnection(): void {
  useFollowCatalogue();
  useOnAnySocketEvent((event) => event === 'missed' && lookForServer());
  const accessToken = useSession((session) => session.tokens?.accessToken);
  const deviceId = useSession((session) => session.device?.id);
  useEffect(() => (accessToken ? watchConnection() : undefined), [accessToken, deviceId]);
}
