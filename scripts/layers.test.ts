import { expect, test } from 'vitest';
import { importProblem } from './layers.ts';

test.each([
  ['web/src/frame/Root.tsx', '#pages/billing/routes.tsx', true],
  ['web/src/pages/billing/new/Page.tsx', '../api.ts', true],
  ['web/src/topics/offline/outbox.ts', '#topics/print/html.ts', true],
  ['web/src/pages/billing/api.ts', '../stock/api.ts', false],
  ['web/src/ui/Loaded.tsx', '#topics/footwear/SizeGrid.tsx', false],
  ['web/src/ui/Loaded.tsx', 'socket.io-client', false],
  ['web/src/ui/Loaded.tsx', '@mirvo/domain/api/sales.ts', false],
  ['domain/money.ts', 'node:fs', false],
  ['server/src/main.ts', '../../web/src/main.tsx', false],
  ['app/src/window.ts', 'electron', false],
])('%s importing %s is allowed: %s', (file, source, allowed) => {
  expect(importProblem(file, source, false) === null).toBe(allowed);
});
