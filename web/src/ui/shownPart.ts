import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { useWindowKeys } from './useWindowKeys.ts';

export interface ShownPart {
  shown: number;
  total: number;
  showMore: () => void;
}

const isFind = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  key === 'F3' || ((ctrlKey || metaKey) && key.toLowerCase() === 'f');

/**
 * How much of a long list to draw, for a `ShowMore` below it. The browser's own search and its printer see only what is
 * drawn, so all of it is there before they begin.
 */
export function useShownPart(total: number, first: number, step = first): ShownPart {
  const [limit, setLimit] = useState(first);
  const shown = Math.min(limit, total);

  function showAll() {
    if (shown < total) flushSync(() => setLimit(Infinity));
  }

  useWindowKeys((event) => isFind(event) && showAll());
  const beforePrint = useEffectEvent(showAll);
  useEffect(() => {
    const listener = () => beforePrint();
    window.addEventListener('beforeprint', listener);
    return () => window.removeEventListener('beforeprint', listener);
  }, []);

  return { shown, total, showMore: () => setLimit(shown + step) };
}
