import { once } from 'node:events';
import { createServer } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { allRoutes, type ShopRoute } from '../../server/src/core/route.ts';

const HEADERS = ['authorization', 'content-type', 'x-approval-id'];
const OF_EVERY_BROWSER =
  /^(accept.*|cache-control|connection|content-length|host|origin|pragma|priority|range|referer|sec-.*|user-agent)$/;

/** What the client adds to a request for our own server alone. */
const OWN_MEMBERS = ['asMade', 'soldAt'];

/** These see to it themselves that an id is booked once. */
const BILLS = ['/sales/invoices', '/sales/holds'];

function routeOf(method: string, path: string): ShopRoute | undefined {
  const route = allRoutes().find(
    (each) => each.method === method && new RegExp(`^/api${each.path.replace(/:\w+/g, '[^/]+')}$`).test(path),
  );
  return route && route.right !== 'public' ? (route as ShopRoute) : undefined;
}

function unknownMembers(route: ShopRoute, body: object): string[] {
  const known = route.body?.safeParse(body).data;
  const isKnown = (name: string) => !OWN_MEMBERS.includes(name) && (typeof known !== 'object' || name in (known ?? {}));
  return Object.keys(body).filter((name) => !isKnown(name));
}

/**
 * Stands before our server as one that another firm has written, on another origin. It takes only what every shop's server
 * must know, gives a known id its first answer whatever the contents, and says nothing of ours in its own answers.
 */
export async function startPlainServer(shopServer: string, problems: string[]) {
  const firstAnswers = new Map<string, Response>();

  function refuse(what: string): Response {
    problems.push(`A plain server was sent ${what}`);
    return Response.json({ code: 'VALIDATION' }, { status: 400 });
  }

  async function answer(request: Request): Promise<Response> {
    const { pathname, search } = new URL(request.url);
    if (request.method === 'OPTIONS') return new Response(null, { status: 204 });
    const added = [...request.headers.keys()].filter((name) => !HEADERS.includes(name) && !OF_EVERY_BROWSER.test(name));
    if (added.length > 0) return refuse(`the header ${added.join()} with ${pathname}`);

    const content = request.method === 'GET' ? undefined : Buffer.from(await request.arrayBuffer());
    const isJson = request.headers.get('content-type')?.startsWith('application/json');
    const body = isJson && content?.length ? JSON.parse(content.toString()) : {};
    const route = routeOf(request.method, pathname);
    const unknown = route ? unknownMembers(route, body) : [];
    if (unknown.length > 0) return refuse(`${unknown.join()} with ${pathname}`);

    const isBooking = route && body.id && (BILLS.includes(route.path) || (route.once && route.once !== 'contents'));
    const booking = isBooking ? `${pathname} ${body.id}` : '';
    const known = firstAnswers.get(booking);
    if (known) return known.clone();
    const headers = new Headers(request.headers);
    for (const name of ['host', 'connection', 'content-length', 'accept-encoding']) headers.delete(name);
    const given = await fetch(shopServer + pathname + search, { method: request.method, headers, body: content });
    const ours = new Response(given.body, given);
    for (const name of ['books-state', 'content-encoding', 'content-length', 'transfer-encoding'])
      ours.headers.delete(name);
    if (booking && given.ok) firstAnswers.set(booking, ours.clone());
    return ours;
  }

  async function answerAnybody(request: Request, { incoming }: HttpBindings): Promise<Response> {
    const response = await answer(request).catch(() => {
      // Ours has been stopped.
      incoming.destroy();
      return new Response();
    });
    response.headers.set('Access-Control-Allow-Origin', '*');
    response.headers.set('Access-Control-Allow-Headers', HEADERS.join());
    response.headers.set('Access-Control-Allow-Methods', 'GET,POST,PUT,DELETE');
    response.headers.set('Access-Control-Expose-Headers', 'Content-Disposition,Date');
    return response;
  }

  const listener = getRequestListener((request, env) => answerAnybody(request, env as HttpBindings), {
    overrideGlobalObjects: false,
  });
  const http = createServer((request, response) => void listener(request, response));
  // The live connection is passed through as it is.
  http.on('upgrade', (request, socket, head) => {
    const { hostname, port } = new URL(shopServer);
    const through = connect(Number(port), hostname, () => {
      const lines = request.rawHeaders.flatMap((name, at, all) => (at % 2 ? [] : [`${name}: ${all[at + 1]}`]));
      through.write([`GET ${request.url} HTTP/1.1`, ...lines, '', ''].join('\r\n'));
      through.write(head);
      socket.pipe(through).pipe(socket);
    });
    const end = () => [socket, through].forEach((each) => each.destroy());
    for (const each of [socket, through]) each.on('error', end).on('close', end);
  });
  await once(http.listen(0, '127.0.0.1'), 'listening');
  return {
    url: `http://127.0.0.1:${(http.address() as AddressInfo).port}`,
    close(): void {
      http.close();
      http.closeAllConnections();
    },
  };
}
