/*
 * Keeps sockets open to signed-in pages and passes a shop's events to that shop's sockets alone.
 * The handshake turns a token into the ids of its holder, which stay on the socket. Before an
 * event goes out they are looked up again, so a caller who is no longer found is dismissed instead
 * of told.
 */
import type { SocketEventName } from '@mirvo/domain/events.ts';
import { Server, type DefaultEventsMap, type Socket } from 'socket.io';
import type { ShopServer } from './shopServer.ts';
import { accessTokens, findCaller, type CallerIds } from './tokens.ts';

/** The last event makes the page ask for its shop, be refused, and return to its sign-in screen. */
function dismiss(socket: Pick<Socket, 'emit' | 'disconnect'>): void {
  socket.emit('shop.updated', {});
  socket.disconnect(true);
}

export function createSocketChannel(server: ShopServer) {
  const io = new Server<DefaultEventsMap, DefaultEventsMap, DefaultEventsMap, CallerIds>({
    path: '/ws',
    serveClient: false,
    cors: { origin: '*' },
  });
  const isWelcome = (ids: CallerIds) => server.db.transaction(() => findCaller(server, ids) !== undefined);

  io.use((socket, next) => {
    const token: unknown = socket.handshake.auth.token;
    const ids = typeof token === 'string' && server.db.transaction(() => accessTokens.holderOf(server, token));
    if (!ids || !isWelcome(ids)) return next(new Error('UNAUTHORIZED'));
    // `announce` picks its sockets by these ids, so they must be set before `next` lets the socket
    // in.
    socket.data = ids;
    next();
  });

  function announce(shopId: string, event: SocketEventName, payload: object): void {
    for (const socket of io.sockets.sockets.values()) {
      if (socket.data.shopId !== shopId) continue;
      if (isWelcome(socket.data)) socket.emit(event, payload);
      else dismiss(socket);
    }
  }

  return { io, announce };
}
