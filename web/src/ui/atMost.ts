import { isPuttingBack } from '#hands/scans.ts';
import { t } from '#platform/messages.ts';
import { takeToastBack, tellBeside } from '#platform/toast.ts';

/** By then, a code that strayed into the field has been taken out again. */
const SCAN_MS = 300;
let telling: ReturnType<typeof setTimeout> | undefined;
let told = '';

function tell(message: string): void {
  takeToastBack(told);
  tellBeside(message);
  told = message;
}

/** A count that is too high for its field is cut down. Whoever types without a look would not know. */
export function atMost(max: number, typed: number): number {
  if (typed > max || isPuttingBack()) clearTimeout(telling);
  if (typed > max) telling = setTimeout(() => tell(t('common.atMost', { max })), SCAN_MS);
  return Math.min(max, typed);
}
