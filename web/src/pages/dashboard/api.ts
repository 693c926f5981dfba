/*
 * Describes the dashboard's requests to the server and how often they repeat: the summary every
 * two minutes, the demo status only while needed.
 */
import type { DashboardSummary, DemoStatus } from '@mirvo/domain/api/dashboard.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';

export const dashboardQuery = queryOptions({
  queryKey: ['dashboard'],
  queryFn: () => apiGet<DashboardSummary>('/dashboard'),
  refetchInterval: 120_000,
});

export const demoStatusQuery = queryOptions({
  queryKey: ['demo', 'status'],
  queryFn: () => apiGet<DemoStatus>('/demo/status'),
  // Every three seconds during a run; false stops the timer.
  refetchInterval: ({ state }) => state.data?.status === 'RUNNING' && 3000,
});

export const seedDemoData = () => apiPost('/demo/seed');
export const clearDemoData = () => apiPost('/demo/clear');
