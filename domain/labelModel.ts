import type { ShopSettings } from './api/shop.ts';
import { groupIndian } from './money.ts';
import { decodePriceCode, isValidPriceCodeWord } from './priceCode.ts';

export type LabelSizeCode = ShopSettings['label']['size'];

/** In millimetres. Only A4 sticker sheets have a `sheet`; the other sizes are rolls. */
export interface LabelSize {
  w: number;
  h: number;
  sheet?: { cols: number; rows: number; top: number; left: number; gapX: number };
}

export const LABEL_SIZES: Record<LabelSizeCode, LabelSize> = {
  '50x25': { w: 50, h: 25 },
  '38x25': { w: 38, h: 25 },
  '100x50': { w: 100, h: 50 },
  A4_65: { w: 38.1, h: 21.2, sheet: { cols: 5, rows: 13, top: 10.7, left: 4.75, gapX: 2.5 } },
  A4_40: { w: 52.5, h: 29.7, sheet: { cols: 4, rows: 10, top: 0, left: 0, gapX: 0 } },
};

/** Between two labels of a roll, across it and along it. */
export const LABEL_GAP_MM = 3;

export interface LabelLayout {
  size: LabelSizeCode;
  /** Labels across a roll. */
  up: 1 | 2;
}

export interface LabelOptions extends LabelLayout {
  shopName: string;
  showShop: boolean;
  showColour: boolean;
  showMrp: boolean;
  /** Null prints no coded cost. */
  priceCodeWord: string | null;
}

export interface LabelEntry {
  articleNo: string;
  name?: string;
  brand?: string | null;
  colour: string;
  size: string;
  mrp: number;
  barcode: string;
  /** Printed only in code. */
  cost?: number | null;
  /** One unless given. */
  copies?: number;
  /** Makes it a new-MRP label, which shows this price struck through. */
  oldMrp?: number | null;
  /** Makes it the label of a carton that holds `pairs[i]` pairs of `sizes[i]`. */
  carton?: { sizes: readonly string[]; pairs: readonly number[]; totalPairs: number };
}

export const LABEL_JOB_KINDS = ['ARTICLE', 'RELABEL', 'CARTON', 'STOCK', 'PURCHASE'] as const;

export const isExtendedLabel = (entry: LabelEntry): boolean => Boolean(entry.oldMrp || entry.carton);

/** An entry of a label job, made printable. Without the word it has no cost. */
export function toLabelEntry(
  { priceCode, ...entry }: LabelEntry & { priceCode?: string | null },
  word: string | null,
): LabelEntry {
  return { ...entry, cost: decodePriceCode(priceCode, word) };
}

export const isSheetLabelSize = (size: LabelSizeCode): boolean => LABEL_SIZES[size].sheet !== undefined;

/** Two box labels would be wider than any tag printer, so they go one across whatever the settings say. */
export const labelsAcross = ({ size, up }: LabelLayout): 1 | 2 =>
  size === '100x50' || isSheetLabelSize(size) ? 1 : up;

/** The page of a roll: one row of labels. */
export function rollRowSize(layout: LabelLayout): { w: number; h: number } {
  const { w, h } = LABEL_SIZES[layout.size];
  const across = labelsAcross(layout);
  return { w: w * across + LABEL_GAP_MM * (across - 1), h };
}

export function labelOptionsFromSettings(
  settings: Pick<ShopSettings, 'label' | 'priceCodeWord'> | null | undefined,
  shopName = '',
): LabelOptions {
  const {
    size = '50x25',
    up = 1,
    showShop = true,
    showColour = true,
    showMrp = true,
    priceCode,
  } = settings?.label ?? {};
  const word = settings?.priceCodeWord;
  return {
    size,
    up,
    shopName,
    showShop,
    showColour,
    showMrp,
    priceCodeWord: priceCode && isValidPriceCodeWord(word) ? word : null,
  };
}

/** One element for each tag to print. */
export function expandLabelCopies<Entry extends { copies?: number }>(entries: readonly Entry[]): Entry[] {
  return entries.flatMap((entry) => Array.from({ length: Math.max(0, Math.floor(entry.copies ?? 1)) }, () => entry));
}

/** Cuts the tags into the rows of a roll or the sheets of a pack. */
export function inGroupsOf<Tag>(count: number, tags: readonly Tag[]): Tag[][] {
  return Array.from({ length: Math.ceil(tags.length / count) }, (_, index) =>
    tags.slice(index * count, (index + 1) * count),
  );
}

export const labelAmount = (paise: number, currency = '₹'): string =>
  `${currency}${groupIndian(paise / 100, paise % 100 === 0 ? 0 : 2)}`;

export const mrpLabelText = (mrp: number, currency?: string): string => `MRP ${labelAmount(mrp, currency)}`;
