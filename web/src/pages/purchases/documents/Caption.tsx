import type { ReactNode } from 'react';
import { Hint } from '#ui/Hint.tsx';

/** A quiet line under the figures of a card. */
export function Caption({ children }: { children: ReactNode }) {
  return <Hint sx={{ mt: 1 }}>{children}</Hint>;
}
