import { createContext, use } from 'react';

/** The paths in the route registry. The frame provides them, since no page may import the others. */
export const DeclaredRoutes = createContext<readonly string[]>([]);

/** Tests the text of a declaration: "/stock/:id" matches only itself. */
export function useIsDeclaredRoute(): (path: string) => boolean {
  const paths = use(DeclaredRoutes);
  return (path) => paths.includes(path);
}
