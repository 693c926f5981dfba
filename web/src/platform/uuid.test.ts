/*
 * Replaces `crypto` with one that lacks `randomUUID`, to reach the branch that builds the id from
 * random bytes.
 */
import { expect, test, vi } from 'vitest';
import { randomUuid } from './uuid.ts';

test.each([
  [0x00, '00000000-0000-4000-8000-000000000000'],
  [0xff, 'ffffffff-ffff-4fff-bfff-ffffffffffff'],
])('a plain-http page still makes version 4 ids', (byte, id) => {
  // All bits clear or all set shows which ones are forced: the version digit stays 4, the variant
  // digit 8 or b.
  vi.stubGlobal('crypto', { getRandomValues: (bytes: Uint8Array) => bytes.fill(byte) });
  expect(randomUuid()).toBe(id);
});
