/*
 * Hides and shows a small page through React's Activity, as the lock does, and checks where the
 * cursor lands and whether an Enter gets through. The steps build on one another: hiding stores
 * the place anew, and showing arms the dropping of Enter again.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Activity, useEffect, useRef } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { useKeepPlace } from './lockedWork.ts';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** Takes the cursor each time it shows, as a new article's sizes do. */
function Size() {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);
  return <input ref={field} />;
}

function Page() {
  useKeepPlace();
  return (
    <>
      <button>Save</button>
      <Size />
    </>
  );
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
  // The first key has already ended the dropping, and this second also outlasts its 700 ms.
  vi.advanceTimersByTime(1000);
  expect(pressEnter()).toBe(true);

  // A pair that was scanned meanwhile is entered.
  rerender(draw('hidden'));
  rerender(draw('visible'));
  fireEvent.input(save);
  expect(pressEnter()).toBe(true);

  // With the cursor nowhere, the body is remembered, so Size must lose the cursor it takes on
  // showing.
  save.blur();
  rerender(draw('hidden'));
  rerender(draw('visible'));
  expect(document.activeElement).toBe(document.body);
});
