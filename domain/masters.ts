export const ARTICLE_KINDS = ['FOOTWEAR', 'ACCESSORY'] as const;
export type ArticleKind = (typeof ARTICLE_KINDS)[number];

export const GENDERS = ['MEN', 'WOMEN', 'BOYS', 'GIRLS', 'KIDS', 'UNISEX'] as const;
export type Gender = (typeof GENDERS)[number];

export const SIZE_SYSTEMS = ['UK', 'EU', 'US', 'CM', 'FREE', 'CUSTOM'] as const;
export type SizeSystem = (typeof SIZE_SYSTEMS)[number];

export const SCALE_FITS = ['MEN', 'WOMEN', 'KIDS', 'NONE'] as const;
export type ScaleFit = (typeof SCALE_FITS)[number];

export const LOCATION_KINDS = ['SHOP', 'GODOWN', 'BRANCH'] as const;
export type LocationKind = (typeof LOCATION_KINDS)[number];
