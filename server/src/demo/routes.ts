import type { DemoStatus } from '@mirvo/domain/api/dashboard.ts';
import { get } from '#core/route.ts';

// This server has no sample data to offer, so the dashboard shows no card for it.
get('/demo/status', { right: 'owner' }, (): DemoStatus => ({
  status: 'IDLE',
  canSeed: false,
  seeded: false,
  isDemo: false,
  canClear: false,
}));
