import { createElement, lazy, type ComponentType, type ReactElement } from 'react';
import { useParams } from 'react-router';

/** A row of the `routes` list that each `pages/<module>/routes.tsx` exports. */
export interface PageRoute {
  path: string;
  element: ReactElement;
  /** Shown by itself: without the sign-in, the layout, the idle lock or the connection watcher. */
  standalone?: boolean;
}

/** A route whose screen loads when first opened: pageRoute('/help', () => import('./HelpPage.tsx'), 'HelpPage'). */
export function pageRoute<Name extends string>(
  path: string,
  load: () => Promise<Record<NoInfer<Name>, ComponentType>>,
  name: Name,
): PageRoute {
  return { path, element: createElement(lazy<ComponentType>(async () => ({ default: (await load())[name] }))) };
}

/** The `:id` of the current route. */
export const useRouteId = (): string => useParams().id ?? '';
