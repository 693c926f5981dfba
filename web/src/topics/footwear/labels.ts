import { t, tOr } from '#platform/messages.ts';

export const sizeLabel = (size: string): string => (size === 'FREE' ? t('footwear.freeSize') : size);

/** "Size 7", for where a number alone could be read as a quantity. */
export const namedSize = (size: string): string => `${t('common.size')} ${sizeLabel(size)}`;

/** The common colours read in the user's language, the shop's own as they were typed. */
export const colourLabel = (colour: string | null | undefined): string =>
  colour ? tOr(`footwear.colourName.${colour}`, colour) : '';

export const pairsText = (count: number): string => t('footwear.pairs', { count });
