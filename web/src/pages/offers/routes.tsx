/*
 * Registers the offers and loyalty pages, each loaded by dynamic import when needed.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/offers', () => import('./offers/OffersPage.tsx'), 'OffersPage'),
  pageRoute('/loyalty', () => import('./loyalty/LoyaltyPage.tsx'), 'LoyaltyPage'),
];
