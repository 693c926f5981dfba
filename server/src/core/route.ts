import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import type { ZodType } from 'zod';
import type { HiddenMembers, Right } from './rights.ts';
import type { ShopContext } from './shopContext.ts';
import type { ShopServer } from './shopServer.ts';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

type ParamNames<Path> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | ParamNames<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;

interface RouteOptions<Body, Query> {
  right: Right;
  /** Refused with `LINE_OFF` while this business line is switched off. */
  line?: BusinessLine;
  body?: ZodType<Body>;
  /** Its values arrive as texts; an empty one counts as missing. */
  query?: ZodType<Query>;
  hide?: HiddenMembers;
  /** The request is a multipart form: its part `file` arrives as `file`, its other fields as `body`. */
  upload?: UploadTerms;
  /** Takes the token from `access_token` too, for addresses that an image or a link opens. */
  tokenInQuery?: boolean;
}

/**
 * A POST whose body has an `id` must say whether that is an idempotency key. With `true` it is booked once:
 * a repeat gets the first answer, and other contents get `ID_CONFLICT`. A function picks the contents to compare.
 * With `contents` it names the record to change, and where it is missing the server itself knows a retry (`repeats.ts`).
 */
type Once<Body> = 'id' extends keyof Body
  ? { once: boolean | 'contents' | ((body: Body) => unknown) }
  : { once?: 'contents' };

export interface UploadTerms {
  maxBytes: number;
  /** Called first, for a file that a nearly full disk may not hold. */
  makeRoom?: (server: ShopServer, length: number) => void;
}

export interface UploadedFile {
  name: string;
  /** Where it lies until the request is answered. */
  path: string;
}

interface RouteRequest<Params extends string, Body, Query> {
  shop: ShopContext;
  params: Record<Params, string>;
  body: Body;
  query: Query;
  /** Empty unless the route takes an upload. */
  file: UploadedFile;
}

type Handler<Path, Body, Query> = (request: RouteRequest<ParamNames<Path>, Body, Query>) => unknown;

export interface ShopRoute extends RouteOptions<unknown, unknown> {
  method: Method;
  path: string;
  once?: boolean | 'contents' | ((body: unknown) => unknown);
  handle(request: RouteRequest<never, unknown, unknown>): unknown;
}

export interface PublicRequest<Body> {
  server: ShopServer;
  body: Body;
  header(name: string): string | undefined;
  /** The caller's network address. */
  address: string;
}

export interface PublicRoute {
  method: Method;
  path: string;
  right: 'public';
  body?: ZodType;
  handle(request: PublicRequest<unknown>): unknown;
}

const routes = new Map<string, ShopRoute | PublicRoute>();

function register(route: ShopRoute | PublicRoute): void {
  const key = `${route.method} ${route.path.replace(/:\w+/g, ':')}`;
  if (routes.has(key)) throw new Error(`${route.method} ${route.path} is declared twice`);
  routes.set(key, route);
}

/** Every declared route, those with fixed words before those with parameters in the same place. */
export function allRoutes(): (ShopRoute | PublicRoute)[] {
  const rank = ({ path }: { path: string }) => path.replaceAll(':', '~');
  return [...routes.values()].toSorted((a, b) => (rank(a) < rank(b) ? -1 : 1));
}

function declare(method: Method) {
  return <Path extends string, Body = undefined, Query = undefined>(
    path: Path,
    options: RouteOptions<Body, Query>,
    handle: Handler<Path, Body, Query>,
  ): void => register({ ...options, method, path, handle });
}

export const get = declare('GET');
export const put = declare('PUT');
export const del = declare('DELETE');

export const post: <Path extends string, Body = undefined, Query = undefined>(
  path: Path,
  options: RouteOptions<Body, Query> & Once<NoInfer<Body>>,
  handle: Handler<Path, Body, Query>,
) => void = declare('POST');

/** A route for callers who are not signed in to a shop. It must check for itself who they are. */
export function publicRoute<Body = undefined>(
  method: Method,
  path: string,
  options: { body?: ZodType<Body> },
  handle: (request: PublicRequest<Body>) => unknown,
): void {
  register({ ...options, method, path, right: 'public', handle });
}
