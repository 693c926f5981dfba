import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Activity } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { useKeepPlace } from './lockedWork.ts';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

function Page() {
  useKeepPlace();
  return <button>Save</button>;
}

it('gives the cursor back after the lock, but not the Enter that ended the PIN', () => {
  vi.useFakeTimers();
  const draw = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Page />
    </Activity>
  );
  const { rerender } = render(draw('visible'));
  const save = screen.getByRole('button');
  save.focus();
  rerender(draw('hidden'));
  save.blur();
  rerender(draw('visible'));
  expect(document.activeElement).toBe(save);

  const pressEnter = () => fireEvent.keyDown(save, { key: 'Enter' });
  expect(pressEnter()).toBe(false);
  vi.advanceTimersByTime(1000);
  expect(pressEnter()).toBe(true);

  // A pair that was scanned meanwhile is entered.
  rerender(draw('hidden'));
  rerender(draw('visible'));
  fireEvent.input(save);
  expect(pressEnter()).toBe(true);
});
