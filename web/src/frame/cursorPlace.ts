import { type FocusEvent, useEffect, useRef } from 'react';
import { holdPlaceIn } from '#hands/comeBack.ts';
import { goOnIn } from '#hands/cursor.ts';
import { takesSigns, textFieldOf } from '#hands/keyTargets.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';

/** Gives a page that is shown again the cursor where it last had it. Answers what notes its fields. */
export function useCursorPlace(shown: boolean) {
  const narrow = useIsNarrowScreen();
  const lastField = useRef<HTMLElement>(null);
  const putBack = useRef<() => void>(null);
  useEffect(() => {
    if (!shown) putBack.current = holdPlaceIn(lastField.current);
    // On a phone, only a page that opens the keyboard by itself does so again.
    else if (putBack.current && (!narrow || textFieldOf(document.activeElement))) {
      if (lastField.current) goOnIn(lastField.current);
      lastField.current?.scrollIntoView({ block: 'nearest' });
      putBack.current();
    }
    if (shown) putBack.current = null;
  }, [shown, narrow]);
  return ({ target, currentTarget }: FocusEvent) => {
    // The page itself first puts the cursor where it once began. The fields of a dialog are not its own.
    const isOwn = !putBack.current && target instanceof HTMLElement && currentTarget.contains(target);
    if (isOwn && takesSigns(target) && !target.ariaHidden) lastField.current = target;
  };
}
