/*
 * Ties the customer and udhaar addresses to their pages, each loaded by a dynamic import when
 * needed.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/customers', () => import('./CustomersPage.tsx'), 'CustomersPage'),
  pageRoute('/customers/:id', () => import('./customer/CustomerPage.tsx'), 'CustomerPage'),
  pageRoute('/udhaar', () => import('./udhaar/UdhaarPage.tsx'), 'UdhaarPage'),
];
