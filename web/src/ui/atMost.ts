import { t } from '#platform/messages.ts';
import { isPuttingBack } from './scans.ts';
import { tellBeside } from './toast.ts';

/** By then, a code that strayed into the field has been taken out again. */
const SCAN_MS = 300;
let telling: ReturnType<typeof setTimeout> | undefined;

/**
 * A figure that is too high for its field is cut down. Whoever types without a look would not know. `scale`: see
 * `DecimalField`.
 */
export function atMost(max: number, typed: number, scale = 1): number {
  if (typed > max || isPuttingBack()) clearTimeout(telling);
  if (typed > max) telling = setTimeout(() => tellBeside(t('common.atMost', { max: max / scale })), SCAN_MS);
  return Math.min(max, typed);
}
