/*
 * Checks how a chat link writes its number, and what happens to a link when the browser refuses a
 * new window.
 */
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import { expect, test, vi } from 'vitest';
import { openLinkOrNavigate } from './links.ts';

test.each([
  ['98765 43210', '919876543210'],
  ['+44 7700 900123', '447700900123'],
  ['12345', ''],
  ['98765 432101', ''],
  [null, ''],
])('a chat with %s goes to "%s"', (phone, number) => {
  // Ten digits gain 91 in front; five or eleven leave the number empty, but the text still goes
  // along.
  expect(whatsAppChatLink(phone, 'Size 8 & 9')).toBe(`https://wa.me/${number}?text=Size%208%20%26%209`);
});

test('a blocked pop-up takes this window to the link, but never to a script', () => {
  vi.spyOn(window, 'open').mockReturnValue(null);
  const assign = vi.spyOn(location, 'assign').mockReturnValue();
  openLinkOrNavigate('javascript:alert(1)');
  openLinkOrNavigate('https://wa.me/');
  expect(assign.mock.calls).toEqual([['https://wa.me/']]);
});
