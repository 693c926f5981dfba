import type { SocketEventName } from '@mirvo/domain/events.ts';
import { matchQuery, type Query, type QueryKey } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import type { Socket } from 'socket.io-client';
import { queryClient } from './queryClient.ts';
import { isRecord } from './record.ts';
import { refreshInTime } from './refreshing.ts';
import { serverOrigin } from './serverAddress.ts';
import { sessionStore, useSession } from './session.ts';

type Payload = Record<string, unknown>;
/** `missed` stands for whatever the server may have announced while the page had no connection, or none yet (`atStart`). */
export type SocketNews = SocketEventName | 'missed';
type Listener = (event: SocketNews, payload: Payload) => void;

const listeners = new Set<Listener>();
let connection: { token: string; socket: Promise<Socket | undefined> } | null = null;
let hasConnected = false;

function announce(event: SocketNews, payload?: unknown): void {
  for (const listener of listeners) listener(event, isRecord(payload) ? payload : {});
}

/** Events only trigger refreshes, so no screen waits for the socket's script. */
async function openSocket(token: string): Promise<Socket> {
  const { io } = await import('socket.io-client');
  const socket = io(serverOrigin(), {
    path: '/ws',
    auth: { token },
    transports: ['websocket', 'polling'],
    tryAllTransports: true,
    reconnectionDelayMax: 10_000,
  });
  socket.onAny(announce);
  socket.on('connect', () => {
    announce('missed', { atStart: !hasConnected });
    hasConnected = true;
  });
  // A token that has run out is refused for good. What the screens now read renews it, which opens a new connection.
  socket.on('connect_error', () => socket.active || announce('missed'));
  return socket;
}

// The page has one connection, which never outlives the token that opened it.
sessionStore.subscribe(({ tokens }) => {
  if (!connection || connection.token === tokens?.accessToken) return;
  void connection.socket.then((socket) => socket?.close());
  connection = null;
});

function connect(token: string): void {
  const socket = openSocket(token).catch(() => {
    // Its script could not be fetched. The next screen that wants to listen tries again.
    if (connection?.socket === socket) connection = null;
    return undefined;
  });
  connection = { token, socket };
}

export function useOnAnySocketEvent(handler: Listener): void {
  const token = useSession((session) => session.tokens?.accessToken);
  const handle = useEffectEvent(handler);
  useEffect(() => {
    // A page that comes back from behind the lock begins with the token that it had before.
    const latest = sessionStore.getState().tokens?.accessToken;
    if (!latest) return;
    if (!connection) connect(latest);
    const listener: Listener = (event, payload) => handle(event, payload);
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }, [token]);
}

/** Calls the handler with each payload of the event, for as long as the component is shown. */
export function useOnSocketEvent(event: SocketEventName, handler: (payload: Payload) => void): void {
  useOnAnySocketEvent((arrived, payload) => {
    if (arrived === event) handler(payload);
  });
}

/** A customer stands at the counter until these have been seen. */
const URGENT: readonly string[] = [
  'approval.requested',
  'approval.decided',
  'hold.changed',
] satisfies SocketEventName[];

/** Refreshes the queries under the listed keys whenever another device reports a change, or may have done so unheard. */
export function useInvalidateOnSocketEvents(keysByEvent: Partial<Record<SocketEventName, readonly QueryKey[]>>): void {
  useOnAnySocketEvent((arrived) => {
    const urgent: QueryKey[] = [];
    for (const [event, queryKeys] of Object.entries(keysByEvent)) {
      if (arrived !== event && arrived !== 'missed') continue;
      if (URGENT.includes(event)) urgent.push(...queryKeys);
      else queryKeys.forEach(refreshInTime);
    }
    // In one go, since several events may concern one query.
    const isUrgent = (query: Query) => urgent.some((queryKey) => matchQuery({ queryKey }, query));
    if (urgent.length > 0) void queryClient.invalidateQueries({ predicate: isUrgent });
  });
}
