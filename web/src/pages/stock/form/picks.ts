import type { Category, SizeScale } from '@mirvo/domain/api/masters.ts';
import { HSN_BY_MATERIAL } from '@mirvo/domain/footwear.ts';
import { isSameName } from '#ui/names.ts';
import type { ArticleColour, ArticleForm } from './articleForm.ts';

// What each pick in the article form changes. Variants hang on saved sizes and colours, so those are never taken away.

type Scale = Pick<SizeScale, 'id' | 'sizes'>;
type Shade = Pick<ArticleColour, 'name' | 'hex'>;

export const hsnOfUpper = ({ kind, upper }: Pick<ArticleForm, 'kind' | 'upper'>) =>
  kind === 'FOOTWEAR' && upper ? HSN_BY_MATERIAL[upper] : null;

/** `scale` is the category's own, whose sizes a new article takes; an edit passes none. */
export function applyArticleCategory(form: ArticleForm, category: Category | undefined, scale?: Scale): ArticleForm {
  if (!category) return { ...form, categoryId: '' };
  const { id: categoryId, kind, taxKind, gstRateBp } = category;
  const hsn = form.hsnManual ? form.hsn : (hsnOfUpper({ kind, upper: form.upper }) ?? category.hsn ?? form.hsn);
  const picked = { ...form, categoryId, kind, taxKind, gstRateBp, hsn, gender: category.gender ?? form.gender };
  return scale ? applySizeScale(picked, scale, []) : picked;
}

export function applyUpperMaterial(form: ArticleForm, upper: ArticleForm['upper']): ArticleForm {
  return { ...form, upper, hsn: form.hsnManual ? form.hsn : (hsnOfUpper({ kind: form.kind, upper }) ?? form.hsn) };
}

export function applySizeScale(form: ArticleForm, scale: Scale, savedSizes: readonly string[]): ArticleForm {
  return { ...form, sizeScaleId: scale.id, sizes: [...new Set([...savedSizes, ...scale.sizes])] };
}

/** The scale's sizes in its order, then the ticked ones that it lacks. */
export const sizeChoicesOf = (form: ArticleForm, scale: Scale | undefined) => [
  ...new Set([...(scale?.sizes ?? []), ...form.sizes]),
];

export function toggleFormSize(form: ArticleForm, size: string, savedSizes: readonly string[]): ArticleForm {
  if (savedSizes.includes(size)) return form;
  return {
    ...form,
    sizes: form.sizes.includes(size) ? form.sizes.filter((other) => other !== size) : [...form.sizes, size],
  };
}

export const hasColour = (colours: readonly Shade[], name: string) =>
  colours.some((colour) => isSameName(colour.name, name));

/** What a typed colour adds to the others: nothing while it has no name, or one that is there already. */
export function otherColour(colours: readonly Shade[], { name: typed, hex }: Shade): ArticleColour[] {
  const name = typed.trim();
  return name && !hasColour(colours, name) ? [{ name, hex, photo: null }] : [];
}

export const withoutColour = (
  colours: readonly ArticleColour[],
  removed: string,
  savedColours: readonly Shade[],
): readonly ArticleColour[] =>
  hasColour(savedColours, removed) ? colours : colours.filter(({ name }) => !isSameName(name, removed));
