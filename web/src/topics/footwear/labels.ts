import { t, tOr } from '#platform/messages.ts';

export const sizeLabel = (size: string): string => (size === 'FREE' ? t('footwear.freeSize') : size);

/** The common colours read in the user's language, the shop's own as they were typed. */
export const colourLabel = (colour: string | null | undefined): string =>
  colour ? tOr(`footwear.colourName.${colour}`, colour) : '';

export const pairsText = (count: number): string => t('footwear.pairs', { count });
