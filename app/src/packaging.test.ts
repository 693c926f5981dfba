import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { validateConfiguration } from 'app-builder-lib/out/util/config/config.js';
import { DebugLogger } from 'builder-util';
import { expect, test } from 'vitest';
import configuration from '../electron-builder.json' with { type: 'json' };
import { APP_ID } from './shell.ts';

test('the packager accepts the configuration, which names the id that the shell gives Windows', async () => {
  await validateConfiguration(JSON.parse(JSON.stringify(configuration)), new DebugLogger(false));
  expect(configuration.appId).toBe(APP_ID);
  expect(existsSync(join(import.meta.dirname, '..', configuration.win.icon))).toBe(true);
});
