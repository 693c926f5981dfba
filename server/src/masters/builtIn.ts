/*
 * Holds the size scales, categories, set ratios and colours that a shop begins with, and writes
 * them into its records. The tables refer to scales by code, while the records need ids, so the
 * scales are added first and their new ids are looked up for the categories and ratios. Display
 * names come from the English locale file.
 */
import type { Category, SizeScale } from '@mirvo/domain/api/masters.ts';
import type { Gender } from '@mirvo/domain/masters.ts';
import type { Scope } from '#core/database.ts';
import names from '../../../locales/en/footwear.json' with { type: 'json' };
import { categories, colours, locations, setRatios, sizeScales } from './records.ts';

/**
 * The codes are the keys of the locale file, so a code without a name there does not compile.
 */
type ScaleCode = keyof typeof names.scale;
type CategoryCode = keyof typeof names.cat;

/**
 * Both ends are included, and the step must divide the range evenly: 5 to 12 by 0.5 gives 7 / 0.5
 * + 1 = 15 sizes, from 5 to 12.
 */
function run(from: number, to: number, { step = 1, suffix = '' } = {}): string[] {
  return Array.from({ length: (to - from) / step + 1 }, (_, index) => `${from + index * step}${suffix}`);
}

/**
 * The suffix C keeps sizes apart where numbers repeat: the school scale has both 8C and 8.
 */
const SCALES: [ScaleCode, SizeScale['system'], SizeScale['fit'], string[]][] = [
  ['MEN_UK', 'UK', 'MEN', run(5, 12)],
  ['MEN_UK_HALF', 'UK', 'MEN', run(5, 12, { step: 0.5 })],
  ['WOMEN_UK', 'UK', 'WOMEN', run(2, 9)],
  ['KIDS_INFANT', 'UK', 'KIDS', run(1, 4, { suffix: 'C' })],
  ['KIDS_CHILD', 'UK', 'KIDS', run(5, 13, { suffix: 'C' })],
  ['KIDS_YOUTH', 'UK', 'KIDS', run(1, 5)],
  ['SCHOOL', 'UK', 'KIDS', [...run(8, 13, { suffix: 'C' }), ...run(1, 10)]],
  ['EU_ADULT', 'EU', 'NONE', run(35, 46)],
  ['EU_KIDS', 'EU', 'KIDS', run(20, 34)],
  ['FREE', 'FREE', 'NONE', ['FREE']],
  ['SML', 'CUSTOM', 'NONE', ['S', 'M', 'L', 'XL']],
];

const FOOTWEAR: [CategoryCode, Gender | null, ScaleCode, hsn: string][] = [
  ['CASUAL', null, 'MEN_UK', '6404'],
  ['FORMAL', 'MEN', 'MEN_UK', '6403'],
  ['SPORTS', null, 'MEN_UK', '6404'],
  ['SANDAL', null, 'MEN_UK', '6402'],
  ['SLIPPER', null, 'MEN_UK', '6402'],
  ['LADIES', 'WOMEN', 'WOMEN_UK', '6402'],
  ['LADIES_HEEL', 'WOMEN', 'WOMEN_UK', '6402'],
  ['KIDS', 'KIDS', 'KIDS_CHILD', '6402'],
  ['SCHOOL', 'KIDS', 'SCHOOL', '6402'],
  ['BOOTS', null, 'MEN_UK', '6403'],
  ['SAFETY', null, 'MEN_UK', '6403'],
  ['GUMBOOT', null, 'MEN_UK', '6401'],
];

/**
 * Rates are in basis points, so 500 is 5% and 1800 is 18%.
 */
const ACCESSORIES: [CategoryCode, hsn: string, gstRateBp: number][] = [
  ['SOCKS', '6115', 500],
  ['POLISH', '3405', 1800],
  ['LACES', '6307', 500],
  ['INSOLE', '6406', 1800],
  ['BRUSH', '9603', 1800],
  ['BAG', '4202', 1800],
  ['BELT', '4203', 1800],
];

/**
 * Pairs match sizes by position, so both lists need the same length: sizes 6 to 10 with 1, 2, 2,
 * 2, 1 make a set of 8.
 */
const RATIOS: [name: string, ScaleCode, sizes: string[], pairs: number[]][] = [
  ['Men 6–10 set of 8', 'MEN_UK', run(6, 10), [1, 2, 2, 2, 1]],
  ['Women 4–8 set of 8', 'WOMEN_UK', run(4, 8), [1, 2, 2, 2, 1]],
  ['Kids 8C–13C set of 6', 'KIDS_CHILD', run(8, 13, { suffix: 'C' }), [1, 1, 1, 1, 1, 1]],
];

const COLOURS = {
  Black: '#1A1A1A',
  Brown: '#6B3E26',
  Tan: '#C68E55',
  White: '#FFFFFF',
  Grey: '#8A8A8A',
  Navy: '#1F2A52',
  Blue: '#2563C9',
  Red: '#C62828',
  Maroon: '#6D1A2A',
  Beige: '#E3D3B4',
  Pink: '#F08FB0',
  Green: '#2E7D32',
};

/** The lists that a new shop starts with. */
export function addBuiltInMasters(shop: Scope): void {
  const scaleIds = new Map<ScaleCode, string>();
  for (const [code, system, fit, sizes] of SCALES) {
    const scale = sizeScales.add(shop, {
      code,
      name: names.scale[code],
      system,
      fit,
      sizes,
      builtIn: true,
      active: true,
    });
    scaleIds.set(code, scale.id);
  }
  // A scale that is not yet in the map gives a null id and no error, so this must not be called
  // before the loop above has run.
  const onScale = (code: ScaleCode) => ({ sizeScaleId: scaleIds.get(code) ?? null, active: true });
  const addCategory = (
    code: CategoryCode,
    scale: ScaleCode,
    fields: Pick<Category, 'kind' | 'gender' | 'hsn' | 'taxKind' | 'gstRateBp'>,
  ) => categories.add(shop, { code, name: names.cat[code], ...fields, ...onScale(scale) });

  // Footwear is marked by its tax kind and carries a rate of 0; accessories carry a fixed rate of
  // their own.
  for (const [code, gender, scale, hsn] of FOOTWEAR)
    addCategory(code, scale, { kind: 'FOOTWEAR', gender, hsn, taxKind: 'FOOTWEAR', gstRateBp: 0 });
  for (const [code, hsn, gstRateBp] of ACCESSORIES)
    addCategory(code, 'FREE', { kind: 'ACCESSORY', gender: null, hsn, taxKind: 'FIXED', gstRateBp });
  for (const [name, scale, sizes, pairs] of RATIOS) setRatios.add(shop, { name, sizes, pairs, ...onScale(scale) });
  for (const [name, hex] of Object.entries(COLOURS)) colours.add(shop, { name, hex });
  // The shop starts with this one location, so it has to be the default.
  locations.add(shop, { name: 'Shop', kind: 'SHOP', address: null, isDefault: true, active: true });
}
