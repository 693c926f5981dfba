/*
 * Registers the setup wizard at /setup and loads its code on demand.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/setup', () => import('./SetupWizardPage.tsx'), 'SetupWizardPage')];
