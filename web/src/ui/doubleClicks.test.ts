import { expect, test, vi } from 'vitest';
import { guardDoubleClicks } from './doubleClicks.ts';

test.each([
  ['is gone, is not pressed by the second half of its double click', true, 2, 0],
  ['is gone, is pressed by a click of its own', true, 1, 1],
  ['is still there, is pressed by quick typing on a keypad', false, 2, 1],
])('a button beside one that %s', (_, removed, detail, presses) => {
  guardDoubleClicks();
  const [first, next] = [document.createElement('button'), document.createElement('button')];
  document.body.append(first, next);
  const press = vi.fn();
  next.addEventListener('click', press);
  first.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
  if (removed) first.remove();
  next.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
  expect(press).toHaveBeenCalledTimes(presses);
});
