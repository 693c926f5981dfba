export const LOST_SALE_REASONS = ['NO_SIZE', 'NO_COLOUR', 'NO_ARTICLE', 'PRICE', 'OTHER'] as const;
export type LostSaleReason = (typeof LOST_SALE_REASONS)[number];

export const LOST_SALE_STATUSES = ['OPEN', 'INFORMED', 'CLOSED'] as const;
export type LostSaleStatus = (typeof LOST_SALE_STATUSES)[number];

/** How many are named of the articles that a wish in words may mean. */
export const SHOWN_ARTICLES = 3;
