import { type ReactNode, Suspense } from 'react';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';

/**
 * What the address asks for, while it loads and if it fails. Give each address a key of its own. Without one, React only
 * hides a page whose successor is still loading: Back then shows it again with its visit ended, and a save that was under
 * way there cannot finish on it.
 */
export function Screen({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary>
      <Suspense fallback={<LoadingBlock />}>{children}</Suspense>
    </ErrorBoundary>
  );
}
