import Box from '@mui/material/Box';
import { Activity, type ReactNode, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';

/** Hides its children with all that was typed there, and takes them out of the document: nothing finds their fields. */
export function InDocument({ shown, children }: { shown: boolean; children: ReactNode }) {
  const [box] = useState(() => document.createElement('div'));
  useLayoutEffect(() => {
    if (!shown) box.remove();
  }, [shown, box]);
  const putThere = (slot: HTMLElement | null) => {
    if (shown && slot && box.parentElement !== slot) slot.append(box);
  };
  return (
    <>
      {/* Comes first, because a field can take the cursor only once it is in the document. */}
      <Box ref={putThere} sx={{ '&, & > div': { display: 'contents' } }} />
      {createPortal(<Activity mode={shown ? 'visible' : 'hidden'}>{children}</Activity>, box)}
    </>
  );
}
