/*
 * Ties the exchange paths to their pages, each loaded through a dynamic import.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * The name must match the module's export. ReturnRegisterReport builds links to the `:id` path, so
 * change both together.
 */
export const routes: PageRoute[] = [
  pageRoute('/exchange', () => import('./desk/ExchangeDeskPage.tsx'), 'ExchangeDeskPage'),
  pageRoute('/exchange/credit-notes', () => import('./creditNotes/CreditNotesPage.tsx'), 'CreditNotesPage'),
  pageRoute(
    '/exchange/credit-notes/:id',
    () => import('./creditNotes/CreditNoteDetailPage.tsx'),
    'CreditNoteDetailPage',
  ),
  pageRoute('/exchange/reports', () => import('./reports/ExchangeReportsPage.tsx'), 'ExchangeReportsPage'),
];
