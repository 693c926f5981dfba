import { Activity, type ReactNode, useState } from 'react';

/** What a tab shows, from its first opening on. A look at another tab keeps all that was typed in it. */
export function KeptTab({ shown, children }: { shown: boolean; children: ReactNode }) {
  const [opened, setOpened] = useState(shown);
  if (shown && !opened) setOpened(true);
  return opened && <Activity mode={shown ? 'visible' : 'hidden'}>{children}</Activity>;
}
