import Button from '@mui/material/Button';
import type { MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import type { ShownPart } from './shownPart.ts';

const REACHED_BY_TAB = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex="0"]';

const tabStops = () => [...document.querySelectorAll<HTMLElement>(REACHED_BY_TAB)];

/** Ends a list of which only a part is drawn yet. */
export function ShowMore({ part: { shown, total, showMore } }: { part: ShownPart }) {
  const t = useT();
  if (shown >= total) return null;

  /** Whoever came by keyboard goes on with the first of the new rows, which are drawn before the button. */
  function press({ currentTarget, detail }: MouseEvent<HTMLElement>) {
    const stops = tabStops();
    const before = stops[stops.indexOf(currentTarget) - 1];
    flushSync(showMore);
    const next = tabStops();
    if (detail === 0 && before) next[next.indexOf(before) + 1]?.focus();
  }

  return (
    <Button fullWidth onClick={press} sx={{ gridColumn: '1 / -1' }}>
      {t('reports.showMore', { shown, total })}
    </Button>
  );
}
