import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { matchRoutes } from 'react-router';

const PAGES = join(import.meta.dirname, '../../web/src/pages');

/** The routes of each page module. Their tables load no screen, so they can be read here. */
export async function declaredRoutes(): Promise<string[][]> {
  const tables: { routes: { path: string }[] }[] = await Promise.all(
    readdirSync(PAGES).map((module) => import(pathToFileURL(join(PAGES, module, 'routes.tsx')).href)),
  );
  return tables.map(({ routes }) => routes.map(({ path }) => path));
}

/** Deals the modules out into legs of about one length. A module stays whole, as its lists lead to its records. */
export function splitIntoLegs(modules: string[][], count: number): string[][] {
  const legs = Array.from({ length: count }, (): string[] => []);
  for (const routes of modules.toSorted((a, b) => b.length - a.length))
    legs.reduce((shortest, leg) => (leg.length < shortest.length ? leg : shortest)).push(...routes);
  return legs;
}

/** The route that shows `address`, chosen as the router chooses it. */
export function routeOf(address: string, routes: string[]): string | undefined {
  return matchRoutes(
    routes.map((path) => ({ path })),
    address,
  )?.[0]?.route.path;
}
