import type { SocketEventName } from '@mirvo/domain/events.ts';
import { Server, type DefaultEventsMap } from 'socket.io';
import type { ShopServer } from './shopServer.ts';
import { accessTokens, findCaller, type CallerIds } from './tokens.ts';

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
    socket.data = ids;
    next();
  });

  function announce(shopId: string, event: SocketEventName, payload: object): void {
    for (const socket of io.sockets.sockets.values()) {
      if (socket.data.shopId !== shopId) continue;
      if (isWelcome(socket.data)) socket.emit(event, payload);
      else socket.disconnect(true);
    }
  }

  return { io, announce };
}
