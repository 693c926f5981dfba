/*
 * Gathers the routes that the page folders export into one flat list.
 */
import type { PageRoute } from '#platform/routes.ts';

const PAGE_ROUTE_MODULES = import.meta.glob<{ routes?: PageRoute[] }>('../pages/*/routes.tsx', { eager: true });

export const PAGE_ROUTES: PageRoute[] = Object.values(PAGE_ROUTE_MODULES).flatMap((module) => module.routes ?? []);
