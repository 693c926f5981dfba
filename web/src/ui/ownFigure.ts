import { useRef } from 'react';
import { isPuttingBack } from './scans.ts';

let savings = 0;
/** A figure that has been saved is, in a form that stays, what it proposes for the next record. */
export function noteSaving(): void {
  savings++;
}

/** Tells a figure that the person has typed for this record, to be put right, from one that the form proposes. */
export function useOwnFigure() {
  const own = useRef<{ figure: number | null; savings: number }>(null);
  return {
    note(figure: number | null) {
      if (!isPuttingBack()) own.current = { figure, savings };
    },
    is: (figure: number | null | undefined) =>
      own.current !== null && own.current.figure === figure && own.current.savings === savings,
  };
}
