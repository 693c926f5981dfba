import type { Variant } from '@mirvo/domain/api/articles.ts';
import { createStore } from 'zustand';
import type { PickedPair } from '#topics/footwear/SizePicker.tsx';
import { until } from './until.ts';

export type LaterDialogState =
  | { kind: 'search' | 'customer' | 'lost' | 'guide' | 'camera' }
  | { kind: 'size'; articleId: string; onPick: (pair: PickedPair) => void };

/** At most one of these is open. */
export type CounterDialog =
  | LaterDialogState
  | { kind: 'pay' }
  /** For one line, as far as there is any, and for the whole bill. */
  | { kind: 'discount'; line: string | undefined; startOn: 'line' | 'bill' }
  | { kind: 'offlineSize'; articleNo: string; name: string; variants: Variant[]; onPick: (variant: Variant) => void };

export type ShowDialog = (dialog: CounterDialog | null) => void;
export type Dialogs = ReturnType<typeof createDialogs>;

export function createDialogs() {
  const state = createStore<{ open: CounterDialog | null }>(() => ({ open: null }));
  const show: ShowDialog = (open) => state.setState({ open });

  /** For a scan that was still on its way when Pay was pressed, and needs the cashier first. */
  function interruptPayment() {
    if (state.getState().open?.kind === 'pay') show(null);
  }

  return {
    state,
    show,
    interruptPayment,
    /** Lets the open dialog end first. Answers what was picked, if anything was, when this one has closed. */
    async ask<Choice>(dialogWith: (onPick: (choice: Choice) => void) => CounterDialog): Promise<Choice | undefined> {
      interruptPayment();
      await until(state, ({ open }) => open === null);
      const picked: Choice[] = [];
      const dialog = dialogWith((choice) => void picked.push(choice));
      show(dialog);
      await until(state, ({ open }) => open !== dialog);
      return picked[0];
    },
  };
}

export const isLaterDialog = ({ kind }: CounterDialog) =>
  ['search', 'customer', 'lost', 'guide', 'camera', 'size'].includes(kind);
