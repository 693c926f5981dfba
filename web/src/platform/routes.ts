import { createElement, type ComponentType, type ReactElement } from 'react';
import { useParams } from 'react-router';
import { scriptPart } from './scriptPart.ts';

interface RouteTraits {
  /** Shown by itself: without the sign-in, the layout, the idle lock or the connection watcher. */
  standalone?: boolean;
  /** Needed when the server is gone, so its script is fetched before anybody asks for it. */
  worksOffline?: boolean;
}

/** A row of the `routes` list that each `pages/<module>/routes.tsx` exports. */
export interface PageRoute extends RouteTraits {
  path: string;
  element: ReactElement;
  load: () => Promise<unknown>;
}

/** A route whose screen loads when first opened: pageRoute('/help', () => import('./HelpPage.tsx'), 'HelpPage'). */
export function pageRoute<Name extends string>(
  path: string,
  load: () => Promise<Record<NoInfer<Name>, ComponentType>>,
  name: Name,
  traits?: RouteTraits,
): PageRoute {
  const { Part, load: loadPart } = scriptPart(async () => (await load())[name]);
  return { path, element: createElement(Part), load: loadPart, ...traits };
}

/** The `:id` of the current route. */
export const useRouteId = (): string => useParams().id ?? '';
