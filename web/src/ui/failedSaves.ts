import { useLayoutEffect, useRef } from 'react';

const failures = new WeakSet<object>();

/** Sets the failure of a save apart from that of a figure that loads in the background. */
export function markFailedSave(error: unknown): void {
  if (typeof error === 'object' && error !== null) failures.add(error);
}

/** For the alert that tells of `error`. The button that was pressed may stand far from it, in a bar that stays on screen. */
export function useFailedSaveInView(error: unknown) {
  const alert = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // A field that was not read has the cursor, and says itself what is wrong.
    if (document.activeElement?.matches('[data-unread]')) return;
    if (typeof error === 'object' && error !== null && failures.has(error))
      alert.current?.scrollIntoView({ block: 'nearest' });
  }, [error]);
  return alert;
}
