import { afterEach, expect, it } from 'vitest';
import { listenKeyboardWedge } from './keyboardWedge.ts';

afterEach(() => document.body.replaceChildren());

/** Presses keys 5 ms apart; a number among them is the pause before the next key. */
function scan(...steps: (string | number)[]) {
  const codes: string[] = [];
  const stop = listenKeyboardWedge((code) => codes.push(code));
  let now = 1000;
  let taken = false;
  for (const step of steps) {
    if (typeof step === 'number') {
      now += step - 5;
      continue;
    }
    const event = new KeyboardEvent('keydown', { key: step, bubbles: true, cancelable: true });
    Object.defineProperty(event, 'timeStamp', { value: (now += 5) });
    taken = !document.body.dispatchEvent(event);
  }
  stop();
  return { codes, taken };
}

it.each([
  ['a burst ended by Enter', ['a', 'Shift', 'B', '1', '2', 'Enter'], ['aB12']],
  ['two bursts back to back', ['1', '2', '3', '4', 'Tab', '5', '6', '7', '8', 'Tab'], ['1234', '5678']],
  ['gaps at their limits', [' ', '1', 50, '2', '3', 99, 'Enter'], ['123']],
  ['only what follows a pause', ['1', '2', 51, '3', '4', '5', '6', 'Enter'], ['3456']],
  ['nothing of three characters', ['1', '2', '3', 'Enter'], []],
  ['nothing when Enter comes late', ['1', '2', '3', '4', 100, 'Enter'], []],
])('reads %s', (_, steps, codes) => {
  expect(scan(...steps)).toEqual({ codes, taken: codes.length > 0 });
});

it.each(['<input />', '<div class="MuiModal-root"></div>'])('leaves the keys to %s', (markup) => {
  document.body.innerHTML = markup;
  document.querySelector('input')?.focus();
  expect(scan('1', '2', '3', '4', 'Enter')).toEqual({ codes: [], taken: false });
});
