import { expect, test, vi } from 'vitest';
import { guardDoubleClicks } from './doubleClicks.ts';

const click = (detail: number, timeStamp: number) =>
  Object.defineProperty(new MouseEvent('click', { bubbles: true, detail }), 'timeStamp', { value: timeStamp });

test.each([
  ['is gone, is not pressed by the second half of its double click', true, [[2, 200]], 0],
  ['is gone, is pressed by a click of its own', true, [[1, 200]], 1],
  [
    'is gone, is pressed by whoever clicks on quickly',
    true,
    [
      [2, 300],
      [3, 600],
    ],
    1,
  ],
  ['is still there, is pressed by quick typing on a keypad', false, [[2, 200]], 1],
] as const)('a button beside one that %s', (_, removed, clicks, presses) => {
  guardDoubleClicks();
  const [first, next] = [document.createElement('button'), document.createElement('button')];
  document.body.append(first, next);
  const press = vi.fn();
  next.addEventListener('click', press);
  first.dispatchEvent(click(1, 0));
  if (removed) first.remove();
  for (const [detail, at] of clicks) next.dispatchEvent(click(detail, at));
  expect(press).toHaveBeenCalledTimes(presses);
});
