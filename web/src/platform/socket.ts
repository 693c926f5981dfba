import type { SocketEventName } from '@mirvo/domain/events.ts';
import { useQueryClient, type QueryKey } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { io, type Socket } from 'socket.io-client';
import { isRecord } from './record.ts';
import { serverOrigin } from './serverAddress.ts';
import { sessionStore, useSession } from './session.ts';

type Payload = Record<string, unknown>;

let connection: { token: string; socket: Socket } | null = null;

// A connection never outlives the token that opened it.
sessionStore.subscribe(({ tokens }) => {
  if (!connection || connection.token === tokens?.accessToken) return;
  connection.socket.close();
  connection = null;
});

/** The page's one connection, opened on first use; none while nobody is signed in. */
function getSocket(): Socket | undefined {
  const token = sessionStore.getState().tokens?.accessToken;
  if (!token) return undefined;
  connection ??= {
    token,
    socket: io(serverOrigin(), {
      path: '/ws',
      auth: { token },
      transports: ['websocket', 'polling'],
      tryAllTransports: true,
      reconnectionDelayMax: 10_000,
    }),
  };
  return connection.socket;
}

function useAnySocketEvent(handler: (event: SocketEventName, payload: Payload) => void): void {
  const token = useSession((session) => session.tokens?.accessToken);
  const handle = useEffectEvent(handler);
  useEffect(() => {
    const socket = token ? getSocket() : undefined;
    const listener = (event: SocketEventName, payload: unknown) => handle(event, isRecord(payload) ? payload : {});
    socket?.onAny(listener);
    return () => void socket?.offAny(listener);
  }, [token]);
}

/** Calls the handler with each payload of the event, for as long as the component is shown. */
export function useOnSocketEvent(event: SocketEventName, handler: (payload: Payload) => void): void {
  useAnySocketEvent((arrived, payload) => {
    if (arrived === event) handler(payload);
  });
}

/** Refreshes the queries under the listed keys whenever another device reports a change. */
export function useInvalidateOnSocketEvents(keysByEvent: Partial<Record<SocketEventName, readonly QueryKey[]>>): void {
  const queryClient = useQueryClient();
  useAnySocketEvent((event) => {
    for (const queryKey of keysByEvent[event] ?? []) void queryClient.invalidateQueries({ queryKey });
  });
}
