import type { SocketEventName } from '@mirvo/domain/events.ts';
import type { QueryKey } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import type { Socket } from 'socket.io-client';
import { queryClient } from './queryClient.ts';
import { isRecord } from './record.ts';
import { refreshInTime } from './refreshing.ts';
import { serverOrigin } from './serverAddress.ts';
import { sessionStore, useSession } from './session.ts';

type Payload = Record<string, unknown>;
type Listener = (event: SocketEventName, payload: Payload) => void;

const listeners = new Set<Listener>();
let connection: { token: string; socket: Promise<Socket | undefined> } | null = null;

/** Events only trigger refreshes, so no screen waits for the socket's script. */
async function openSocket(token: string): Promise<Socket> {
  const { io } = await import('socket.io-client');
  return io(serverOrigin(), {
    path: '/ws',
    auth: { token },
    transports: ['websocket', 'polling'],
    tryAllTransports: true,
    reconnectionDelayMax: 10_000,
  }).onAny((event: SocketEventName, payload: unknown) => {
    for (const listener of listeners) listener(event, isRecord(payload) ? payload : {});
  });
}

// The page has one connection, which never outlives the token that opened it.
sessionStore.subscribe(({ tokens }) => {
  if (!connection || connection.token === tokens?.accessToken) return;
  void connection.socket.then((socket) => socket?.close());
  connection = null;
});

export function useOnAnySocketEvent(handler: Listener): void {
  const token = useSession((session) => session.tokens?.accessToken);
  const handle = useEffectEvent(handler);
  useEffect(() => {
    if (!token) return;
    connection ??= { token, socket: openSocket(token).catch(() => undefined) };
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

/** A customer stands at the counter until the owner has seen these. */
const URGENT: readonly SocketEventName[] = ['approval.requested', 'approval.decided'];

/** Refreshes the queries under the listed keys whenever another device reports a change. */
export function useInvalidateOnSocketEvents(keysByEvent: Partial<Record<SocketEventName, readonly QueryKey[]>>): void {
  useOnAnySocketEvent((event) => {
    for (const queryKey of keysByEvent[event] ?? []) {
      if (URGENT.includes(event)) void queryClient.invalidateQueries({ queryKey });
      else refreshInTime(queryKey);
    }
  });
}
