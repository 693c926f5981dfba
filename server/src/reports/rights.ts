/*
 * Asks for sight of reports, plus being owner or holding export.
 */
import type { Right } from '#core/rights.ts';

export const EXPORTS_REPORTS: Right = { all: [['reports', 'view'], { any: ['owner', 'export'] }] };
