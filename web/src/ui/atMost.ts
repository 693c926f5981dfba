import { t } from '#platform/messages.ts';
import { tellBeside } from './toast.ts';

/** A figure that is too high for its field is cut down. Whoever types without a look would not know. */
export function atMost(max: number, typed: number): number {
  if (typed > max) tellBeside(t('common.atMost', { max }));
  return Math.min(max, typed);
}
