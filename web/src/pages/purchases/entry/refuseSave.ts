import { flushSync } from 'react-dom';
import { awaitLook } from '#hands/unread.ts';

/** `mark` shows in red what the save lacks. The first of that takes the cursor, but not what is typed without a look. */
export function refuseSave(mark: () => void): void {
  flushSync(mark);
  document.querySelector<HTMLElement>('main input[aria-invalid=true]')?.focus();
  awaitLook();
}
