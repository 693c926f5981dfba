import { createContext, useContext, useEffect } from 'react';

interface KeptPage {
  /** One for each form on the page that holds what is in no books yet. */
  unsaved: Set<object>;
  /** Whether its person has been elsewhere meanwhile. */
  isBack: boolean;
  startAfresh: () => void;
}

export const KeptPageContext = createContext<KeptPage | null>(null);
export const useKeptPage = () => useContext(KeptPageContext);

/**
 * While an entry is half-typed, a look at other pages keeps its own as it is, until it is saved or started afresh. Not for
 * what is typed over a record, since that would be taken for what stands there, nor for what one customer asks for, since
 * the next to come asks for something else.
 */
export function useKeepTyped(isBegun: boolean): void {
  const unsaved = useKeptPage()?.unsaved;
  useEffect(() => {
    if (!isBegun || !unsaved) return;
    const form = {};
    unsaved.add(form);
    return () => void unsaved.delete(form);
  }, [isBegun, unsaved]);
}
