/*
 * Checks that a leading reason code is translated while later colons survive, and that a note
 * which only repeats the kind of move comes out empty.
 */
import { expect, test } from 'vitest';
import { moveNote } from './moveTexts.ts';

test.each([
  [{ note: 'COUNT: top rack: left' }, 'Counted again: top rack: left'],
  [{ note: 'REPAIRED' }, 'Repaired'],
  [{ note: 'Ravi: found it' }, 'Ravi: found it'],
  [{ noteCode: 'STOCK_REBUCKET', noteParams: { kind: 'DEFECT', note: null } }, 'Defect'],
  [{ noteCode: 'OPENING_STOCK' }, ''],
])('the note of %j reads %j', (fields, text) => {
  expect(moveNote({ type: 'OPENING', note: null, noteCode: null, noteParams: null, ...fields })).toBe(text);
});
