import type { SizeScale } from '@mirvo/domain/api/masters.ts';
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';

const PLAIN_SIZE = /^((\d|[1-5]\d)(\.5)?C?|FREE|X{0,3}[SL]|M)$/;
const LAST_CHILD_SIZE = 13;

export type SizeReader = (text: string) => string | undefined;

/** European numbers begin where the others have ended. */
const isEuropean = (size: string) => parseFloat(size) > 15;

/** Reads "8", "UK 8", "Size 08", "10c", any size of the shop's charts, and "7/41" as the 7 that such a shoe is here. */
export function sizeReader(scales: readonly SizeScale[]): SizeReader {
  const charted = new Set(scales.flatMap(({ sizes }) => sizes));
  function readOne(text: string): string | undefined {
    const typed = text.trim().toUpperCase();
    if (charted.has(typed)) return typed;
    const size = typed
      .replace(/(SIZES?|UK|EUR?|IND|NO)[-.]?|(?<!\d)\s|\s(?!\d)/g, '')
      .replace(/^0(?=\d)/, '')
      .replace('½', '.5');
    return PLAIN_SIZE.test(size) ? size : undefined;
  }
  return (text) => {
    const one = readOne(text);
    if (one) return one;
    const [first, second, ...more] = text
      .split(/[/(=)]/)
      .filter((part) => part.trim())
      .map(readOne);
    if (!first || !second || more.length > 0 || isEuropean(first) === isEuropean(second)) return undefined;
    return isEuropean(first) ? second : first;
  };
}

function steps(from: number, to: number, suffix = ''): string[] | undefined {
  if (!Number.isInteger(to - from) || to < from) return undefined;
  return Array.from({ length: to - from + 1 }, (_, index) => `${from + index}${suffix}`);
}

/** Along the category's chart if that has both ends; else in whole steps, where size 1 follows the child's 13. */
function sizeRange(from: string, to: string, chart: readonly string[]): string[] | undefined {
  if (isEuropean(from) !== isEuropean(to)) return undefined;
  const [first, last] = [chart.indexOf(from), chart.indexOf(to)];
  if (first >= 0 && last >= first) return chart.slice(first, last + 1);
  if (!from.endsWith('C')) return steps(Number(from), Number(to));
  if (to.endsWith('C')) return steps(parseFloat(from), parseFloat(to), 'C');
  const [child, youth] = [steps(parseFloat(from), LAST_CHILD_SIZE, 'C'), steps(1, Number(to))];
  return child && youth && [...child, ...youth];
}

/** Excel turns a typed 6-10 into 6 October or 10 June. Either way its day and month are the two ends. */
function undoDate(text: string): string {
  const ends = /^\d{4}-(\d\d)-(\d\d)$/.exec(text);
  return ends ? ends.slice(1).toSorted().join('-') : text;
}

/** Reads "6-10", "6x10", "8C to 2", "6, 7, 8", "6 7 8" and mixtures of them. "6-10/39-44" names the same shoes twice. */
export function readSizeList(text: string, readSize: SizeReader, chart: readonly string[]): string[] | undefined {
  function readRun(part: string): readonly string[] | undefined {
    const single = readSize(part);
    const [from, to, ...more] = part.split(/[-–]|to|(?<=\d ?)x/i).map(readSize);
    return single ? [single] : from && to && more.length === 0 ? sizeRange(from, to, chart) : undefined;
  }
  const sizes: string[] = [];
  for (const part of undoDate(text).split(/^[\d. ]+$/.test(text) ? ' ' : /[,;]/)) {
    if (!part.trim()) continue;
    const runs = (readSize(part) ? [part] : part.split('/')).map(readRun);
    const ours = runs.filter((run) => !run || !isEuropean(run[0] ?? ''));
    for (const run of ours.length > 0 ? ours : runs) {
      if (!run) return undefined;
      sizes.push(...run);
    }
  }
  const isOneSystem = new Set(sizes.map(isEuropean)).size === 1;
  return isOneSystem ? [...new Set(sizes)] : undefined;
}

/** The first of the charts that holds all the sizes, and the sizes in its order. */
export function onChart(sizes: readonly string[], scales: readonly SizeScale[]) {
  const scale = scales.find((one) => sizes.every((size) => one.sizes.includes(size)));
  return {
    sizeScaleId: scale?.id ?? null,
    sizes: scale?.sizes.filter((size) => sizes.includes(size)) ?? [...new Set(sizes)].toSorted(compareSizesChildFirst),
  };
}
