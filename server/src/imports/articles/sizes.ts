import type { SizeScale } from '@mirvo/domain/api/masters.ts';
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';

const PLAIN_SIZE = /^((\d|[1-5]\d)(\.5)?C?|FREE|X{0,3}[SL]|M)$/;
const LAST_CHILD_SIZE = 13;

export type SizeReader = (text: string) => string | undefined;

/** Reads "8", "UK 8", "Size 08", "10c" and any size of the shop's charts. */
export function sizeReader(scales: readonly SizeScale[]): SizeReader {
  const charted = new Set(scales.flatMap(({ sizes }) => sizes));
  return (text) => {
    const typed = text.trim().toUpperCase();
    if (charted.has(typed)) return typed;
    const size = typed
      .replace(/SIZE|UK|EU|IND|\s/g, '')
      .replace(/^0(?=\d)/, '')
      .replace('½', '.5');
    return PLAIN_SIZE.test(size) ? size : undefined;
  };
}

function steps(from: number, to: number, suffix = ''): string[] | undefined {
  if (!Number.isInteger(to - from) || to < from) return undefined;
  return Array.from({ length: to - from + 1 }, (_, index) => `${from + index}${suffix}`);
}

/** Along the category's chart if that has both ends; else in whole steps, where size 1 follows the child's 13. */
function sizeRange(from: string, to: string, chart: readonly string[]): string[] | undefined {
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

/** Reads "6-10", "6x10", "8C to 2", "6, 7, 8" and mixtures of them. */
export function readSizeList(text: string, readSize: SizeReader, chart: readonly string[]): string[] | undefined {
  const sizes: string[] = [];
  for (const part of undoDate(text).split(/[,;/]/)) {
    if (!part.trim()) continue;
    const single = readSize(part);
    const [from, to, ...more] = part.split(/[-–]|to|(?<=\d ?)x/i).map(readSize);
    const run = single ? [single] : from && to && more.length === 0 && sizeRange(from, to, chart);
    if (!run) return undefined;
    sizes.push(...run);
  }
  return sizes.length > 0 ? [...new Set(sizes)] : undefined;
}

/** The first of the charts that holds all the sizes, and the sizes in its order. */
export function onChart(sizes: readonly string[], scales: readonly SizeScale[]) {
  const scale = scales.find((one) => sizes.every((size) => one.sizes.includes(size)));
  return {
    sizeScaleId: scale?.id ?? null,
    sizes: scale?.sizes.filter((size) => sizes.includes(size)) ?? [...new Set(sizes)].toSorted(compareSizesChildFirst),
  };
}
