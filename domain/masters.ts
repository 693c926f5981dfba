/**
 * Fixed code lists for articles, sizes and places; `as const` keeps the literals, from which the
 * article kind and gender types are built.
 */
export const ARTICLE_KINDS = ['FOOTWEAR', 'ACCESSORY'] as const;
export type ArticleKind = (typeof ARTICLE_KINDS)[number];

export const GENDERS = ['MEN', 'WOMEN', 'BOYS', 'GIRLS', 'KIDS', 'UNISEX'] as const;
export type Gender = (typeof GENDERS)[number];

export const SIZE_SYSTEMS = ['UK', 'EU', 'US', 'CM', 'FREE', 'CUSTOM'] as const;

export const SCALE_FITS = ['MEN', 'WOMEN', 'KIDS', 'NONE'] as const;

export const LOCATION_KINDS = ['SHOP', 'GODOWN', 'BRANCH'] as const;
