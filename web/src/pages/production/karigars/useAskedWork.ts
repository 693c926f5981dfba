import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { goOnIn, letCursorFollow } from '#hands/cursor.ts';
import { useAddressFilter } from '#ui/address.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { newWorkRow, type WorkEntryRow } from './workRows.ts';

/**
 * A link to the work of a karigar or of an order goes on with the sheet that is begun: in their row, or in a new one on
 * top. Answers the `ref` of the rows, and what tells that somebody has chosen whose work a row is.
 */
export function useAskedWork(rows: WorkEntryRow[], setRows: (rows: WorkEntryRow[]) => void) {
  const [preset] = useSearchParams();
  const [{ karigar, order }, changeAddress] = useAddressFilter({ karigar: '', order: '' });
  const narrow = useIsNarrowScreen();
  const sheet: RefObject<HTMLDivElement | null> = useRef(null);

  const goToAsked = useEffectEvent(() => {
    const isAsked = (row: WorkEntryRow) => (!karigar || row.karigarId === karigar) && (!order || row.orderId === order);
    const isForOthers = (row: WorkEntryRow) => !isAsked(row) && (row.karigarId || row.pairs);
    if (!rows.some(isForOthers)) return;
    const place = rows.findIndex(isAsked);
    const pairs = sheet.current?.children[place]?.querySelector<HTMLElement>('[inputmode=numeric]');
    letCursorFollow();
    if (place < 0) setRows([newWorkRow(preset), ...rows.filter(isForOthers)]);
    else if (pairs && !narrow) goOnIn(pairs);
    // The next row may be anybody's.
    changeAddress({ karigar: '', order: '' });
  });
  useEffect(() => {
    // The page first puts the cursor where it was.
    const timer = setTimeout(() => goToAsked());
    return () => clearTimeout(timer);
  }, []);

  function noteChoice(chosen: Partial<WorkEntryRow>) {
    if ('karigarId' in chosen) changeAddress({ karigar: '' });
    if ('orderId' in chosen) changeAddress({ order: '' });
  }
  return { sheet, noteChoice };
}
