import { createContext, useContext, useLayoutEffect } from 'react';

interface KeptPage {
  /** Something typed there has waited, and may be cleared. */
  mayClear: boolean;
  /** Answers the function that lets the page go again. */
  keep: () => () => void;
  startAfresh: () => void;
}

export const KeptPageContext = createContext<KeptPage | null>(null);
export const useKeptPage = () => useContext(KeptPageContext);

/**
 * While an entry is half-typed, a look at other pages leaves its own as it is, until it is saved or cleared. Not for what
 * is typed over a record, since that would be taken for what stands there, nor for what one customer asks for, since the
 * next to come asks for something else. `savedAway`: its save has ended meanwhile, so whoever comes back begins the next.
 */
export function useKeepTyped(isBegun: boolean, savedAway = false): void {
  const { keep, startAfresh } = useKeptPage() ?? {};
  useLayoutEffect(() => (isBegun ? keep?.() : undefined), [isBegun, keep]);
  useLayoutEffect(() => (savedAway ? startAfresh?.() : undefined), [savedAway, startAfresh]);
}
