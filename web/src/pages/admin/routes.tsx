/*
 * Ties the admin addresses to their pages, each behind a dynamic import that lets its code load
 * apart.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * The last argument must match the name that the page's module exports.
 */
export const routes: PageRoute[] = [
  pageRoute('/staff', () => import('./staff/StaffPage.tsx'), 'StaffPage'),
  pageRoute('/my-pin', () => import('./staff/MyPinPage.tsx'), 'MyPinPage'),
  pageRoute('/devices', () => import('./devices/DevicesPage.tsx'), 'DevicesPage'),
  pageRoute('/approvals', () => import('./approvals/ApprovalsPage.tsx'), 'ApprovalsPage'),
  pageRoute('/audit', () => import('./audit/AuditLogPage.tsx'), 'AuditLogPage'),
  pageRoute('/settings', () => import('./settings/SettingsPage.tsx'), 'SettingsPage'),
  pageRoute('/settings/masters', () => import('./masters/MastersPage.tsx'), 'MastersPage'),
];
