// A barcode gun is a keyboard that types faster than any person. A wireless one is slower, and a busy machine hands on
// some of its keys late.

interface Key {
  sign: string;
  /** Since the key before, in milliseconds. */
  gap: number;
  /** Whether it was still down when the next one came. */
  overlaps: boolean;
}

/** No gun pauses so long by itself. */
export const PAUSE_MS = 100;
const LONGEST_HANG_MS = 2000;
/** Nobody takes up a gun sooner after typing. */
const TAKE_UP_MS = 200;
const TAKE_UP_AFTER_FIRST_KEYS_MS = 500;

const SHORTEST_CODE = 4;
const LONG_CODE = 8;
/** How often a machine may hang within a long code, its Enter included. */
const HANGS = 2;

/**
 * The more keys there are, the less can a person have typed them so fast. Whoever comes near it has the next finger down
 * before the last one is up, where a gun lets go of each key first.
 */
function isGunPace(gaps: readonly number[], keys: readonly Key[]): boolean {
  const mayBeTyped = keys.length < SHORTEST_CODE || keys.some(({ overlaps }) => overlaps);
  const slowest = mayBeTyped ? 20 : keys.length < LONG_CODE ? 50 : 80;
  const average = gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length;
  return average <= slowest && gaps.every((gap) => gap < PAUSE_MS);
}

const gapsOf = (keys: readonly Key[]) => keys.slice(1).map(({ gap }) => gap);

/** What follows each pause, the longest first. */
const restsOf = <T extends Key>(keys: readonly T[]): (readonly T[])[] =>
  keys.flatMap(({ gap }, at) => (at > 0 && gap >= PAUSE_MS ? [keys.slice(at)] : []));

const sinceLastPause = <T extends Key>(keys: readonly T[]): readonly T[] => restsOf(keys).at(-1) ?? keys;

/** Whether a key that comes `gap` after these may be of one code with them. */
export function mayGoOn(keys: readonly Key[], gap: number, inCodeField: boolean): boolean {
  const burst = sinceLastPause(keys);
  return (
    gap < (inCodeField && burst.length < 3 ? TAKE_UP_AFTER_FIRST_KEYS_MS : TAKE_UP_MS) ||
    (gap < LONGEST_HANG_MS && isGunPace(gapsOf(burst), burst))
  );
}

function isScan(keys: readonly Key[], endGap: number): boolean {
  const gaps = gapsOf(keys);
  if (keys.length < LONG_CODE) return keys.length >= SHORTEST_CODE && endGap < PAUSE_MS && isGunPace(gaps, keys);
  const shortestFirst = [...gaps, endGap].toSorted((one, other) => one - other);
  return endGap < LONGEST_HANG_MS && isGunPace(shortestFirst.slice(0, -HANGS), keys);
}

/** What the shop's own tags and the makers' boxes bear. After a pause, any other number of digits is the rest of a code. */
export const WHOLE_CODE = /^(\d{8}|\d{12,14})$/;

/** The last digit of an EAN or UPC follows from all others. */
function isProductCode(code: string): boolean {
  const weighted = Array.from(code, (digit, at) => Number(digit) * ((code.length - at) % 2 ? 1 : 3));
  return /^\d{12,14}$/.test(code) && weighted.reduce((sum, digit) => sum + digit, 0) % 10 === 0;
}

export const signsOf = (keys: readonly Key[]) => keys.map(({ sign }) => sign).join('');

/** Those that a gun typed before an Enter or Tab, which came `endGap` later. */
export function scanAmong<T extends Key>(keys: readonly T[], endGap: number): readonly T[] | undefined {
  const rests = restsOf(keys);
  const code =
    [keys, ...rests].findLast((some) => isProductCode(signsOf(some))) ??
    rests.findLast((rest) => WHOLE_CODE.test(signsOf(rest)));
  return [code ?? keys, keys, sinceLastPause(keys)].find((some) => isScan(some, endGap));
}
