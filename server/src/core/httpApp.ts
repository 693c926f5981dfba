import type { HttpBindings } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import { jsonAnswer } from './answers.ts';
import { answerPublicRoute, answerShopRoute } from './dispatch.ts';
import { Refusal, refusal } from './refusal.ts';
import { allRoutes } from './route.ts';
import type { ShopServer } from './shopServer.ts';

export function createHttpApp(server: ShopServer, pageFolder: string | null) {
  const app = new Hono<{ Bindings: HttpBindings }>();

  // The desktop's page comes from a file and has no origin. No cookie is used, so any origin is safe.
  const exposeHeaders = ['Books-State', 'Content-Disposition', 'Date'];
  app.use('/api/*', cors({ origin: '*', exposeHeaders, maxAge: 7200 }));
  app.use('/api/catalog/offline', compress());
  // From this, a client that comes back learns at once what kind of server it has. While its disk is full, hardly anything
  // can be answered, not even a sign-in: the counters then go on as without a server.
  app.get('/api/health', () => {
    const ok = server.db.canWrite();
    const answer = jsonAnswer({ ok }, undefined, ok ? 200 : 503);
    answer.headers.set('Books-State', String(server.db.state));
    return answer;
  });
  for (const route of allRoutes()) {
    app.on(route.method, `/api${route.path}`, ({ req, env }) =>
      route.right === 'public'
        ? answerPublicRoute(server, route, req.raw, env.incoming.socket.remoteAddress ?? '')
        : answerShopRoute(server, route, req.raw, req.param()),
    );
  }
  app.all('/api/*', () => {
    throw refusal('NOT_FOUND', { what: 'endpoint' });
  });

  if (pageFolder) {
    app.use(
      async (context, next) => {
        await next();
        // Only the build's assets carry their content's hash in their name.
        const forGood = context.res.ok && context.req.path.startsWith('/assets/');
        context.header('Cache-Control', forGood ? 'max-age=31536000, immutable' : 'no-cache');
      },
      serveStatic({ root: pageFolder }),
    );
  }

  app.onError((error, { req }) => {
    if (error instanceof Refusal)
      return jsonAnswer({ code: error.code, details: error.details }, undefined, error.status);
    // The path only: a query string may hold a token.
    process.stderr.write(`${req.method} ${JSON.stringify(req.path)} failed: ${error.stack}\n`);
    return jsonAnswer({ code: 'SERVER_ERROR' }, undefined, 500);
  });
  return app;
}
