/*
 * Fills templates from one set of values, in which `link` is empty and `item` itself looks like a
 * placeholder.
 */
import { expect, it } from 'vitest';
import { renderMessageTemplate } from './messageTemplate.ts';

// `{constructor}` must come out empty although every plain object inherits that name. `$&` must
// survive as text, not act as a replacement pattern.
it.each([
  ['Hello {name}[[, due {dueDate}]]', 'Hello Leela, due 15-12-2026'],
  ['Hello {name}[[ {link}]]!', 'Hello Leela!'],
  ['Hello {nobody}, welcome to {link}.', 'Hello, welcome to.'],
  [' {unknown}{constructor} a  \t b\n\nc ', 'a b\n\nc'],
  ['[[always]] {not one} [[open', 'always {not one} [[open'],
  ['[[{item}]] {item}', '{name} $& {name} $&'],
])('fills %j', (template, text) => {
  expect(renderMessageTemplate(template, { name: 'Leela', dueDate: '15-12-2026', link: '', item: '{name} $&' })).toBe(
    text,
  );
});
