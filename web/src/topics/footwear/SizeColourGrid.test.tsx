/*
 * Checks the grid through what a user does (keys, paste, typing, the row tools) and reads the
 * outcome from the focus, the toast and the arguments of `onChange`. The grid holds no value of
 * its own here: `value` stays as first rendered, so each expected result is that value plus one
 * entry.
 */
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { useToastStore } from '#platform/toast.ts';
import { SizeColourGrid } from './SizeColourGrid.tsx';

const RATIO = { id: 'r1', name: 'Men 6-8', sizeScaleId: null, sizes: ['6', '7', '8'], pairs: [1, 2, 1], active: true };

afterEach(cleanup);

function renderGrid() {
  const onChange = vi.fn();
  const submitPage = vi.fn();
  render(
    <form onSubmit={submitPage}>
      <SizeColourGrid
        sizes={['5', '6', '7', '8']}
        rows={[{ key: 'Tan', label: 'Tan' }]}
        blocked={{ Tan: ['6'] }}
        ratios={[RATIO]}
        value={{ Tan: { '5': 4 } }}
        onChange={onChange}
      />
    </form>,
  );
  return { onChange, submitPage };
}

// Size 6 is blocked for Tan, so Enter goes from 5 straight to 7.
it('moves on with Enter and takes a pasted block in one change', () => {
  const { onChange } = renderGrid();
  fireEvent.keyDown(screen.getByLabelText('Tan 5'), { key: 'Enter' });
  expect(document.activeElement).toBe(screen.getByLabelText('Tan 7'));

  fireEvent.paste(screen.getByLabelText('Tan 7'), { clipboardData: { getData: () => '2\t3' } });
  // The tab parts two cells, 2 for size 7 and 3 for size 8. The whole value keeps the 4 of size 5,
  // while the second argument has only the pasted cells. Comparing all calls also proves that
  // there was just one.
  expect(onChange.mock.calls).toEqual([[{ Tan: { '5': 4, '7': 2, '8': 3 } }, { Tan: { '7': 2, '8': 3 } }, false]]);
  // The browser would put it in place of the 4, as one figure.
  expect(fireEvent.paste(screen.getByLabelText('Tan 5'), { clipboardData: { getData: () => '2 prs\t3 prs' } })).toBe(
    false,
  );
});

it('keeps pairs in sight that were typed for a size before it sold out', () => {
  const grid = { sizes: ['7', '8'], rows: [{ key: 'Tan', label: 'Tan' }], blocked: { Tan: ['7', '8'] } };
  const onChange = vi.fn();
  render(<SizeColourGrid {...grid} value={{ Tan: { '7': 2 } }} onChange={onChange} />);
  // Both sizes are blocked, yet 7 holds 2 pairs and so keeps its input, while 8 has none.
  expect(screen.getAllByRole<HTMLInputElement>('textbox').map((cell) => cell.value)).toEqual(['2']);
  fireEvent.input(screen.getByLabelText('Tan 7'), { target: { value: '' } });
  expect(onChange.mock.lastCall?.[0]).toEqual({ Tan: { '7': 0 } });
});

it('says so when it takes fewer pairs than were typed', async () => {
  const onChange = vi.fn();
  const rows = [{ key: 'Tan', label: 'Tan' }];
  render(<SizeColourGrid sizes={['7']} rows={rows} max={{ Tan: { '7': 5 } }} value={{}} onChange={onChange} />);
  fireEvent.input(screen.getByLabelText('Tan 7'), { target: { value: '6' } });
  expect(onChange.mock.lastCall?.[0]).toEqual({ Tan: { '7': 5 } });
  await waitFor(() => expect(useToastStore.getState().toast?.message).toContain('At most 5 can be entered here.'));
});

it('fills a row with sets without submitting the form around the grid', () => {
  const { onChange, submitPage } = renderGrid();
  fireEvent.click(screen.getByRole('button', { name: 'Fill or clear this row' }));
  fireEvent.change(screen.getByLabelText('No. of sets'), { target: { value: '3' } });
  fireEvent.submit(screen.getByLabelText('No. of sets'));
  // Three sets of 1, 2, 1 would give 3, 6, 3. The blocked 6 is left out, and 5, which the ratio
  // lacks, goes from 4 to 0.
  expect(onChange.mock.lastCall?.[0]).toEqual({ Tan: { '5': 0, '7': 6, '8': 3 } });
  // React passes events up the component tree, even out of a portal, so a submit in the row tools
  // could reach this form.
  expect(submitPage).not.toHaveBeenCalled();
});

it('takes the focus to its first cell as it opens, and not when others have changed its rows', () => {
  vi.useFakeTimers();
  // Restores the real timers even if an expectation fails, so that later tests do not inherit the
  // fake ones.
  onTestFinished(() => void vi.useRealTimers());
  const grid = (...colours: string[]) => (
    <>
      <SizeColourGrid
        autoFocus
        sizes={['7', '8']}
        rows={colours.map((key) => ({ key, label: key }))}
        value={{}}
        onChange={vi.fn()}
      />
      <button>Save</button>
    </>
  );
  const { rerender } = render(grid('Tan', 'Black'));
  vi.runAllTimers();
  expect(document.activeElement).toBe(screen.getByLabelText('Tan 7'));
  const save = screen.getByText('Save');
  save.focus();
  // The focused row goes but cells remain, so the cursor must not be taken from the button.
  rerender(grid('Black'));
  expect(document.activeElement).toBe(save);
});
