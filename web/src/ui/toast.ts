import { create } from 'zustand';
import { errorMessage } from '#platform/messages.ts';
import { joinParts } from './format.ts';

export type ToastTone = 'success' | 'error' | 'warning' | 'info';

interface Toast {
  message: string;
  tone: ToastTone;
  key: number;
  top: boolean;
  shownAt: number;
}

/** A dialog that reaches into this band at the foot of the window would have its buttons covered by a toast. */
const FOOT_BAND_PX = 160;
let lastKey = 0;

export const useToastStore = create<{ toast: Toast | null; open: boolean }>(() => ({ toast: null, open: false }));

function dialogReachesFoot(): boolean {
  const panels = document.querySelectorAll('.MuiDialog-paper, .MuiDrawer-anchorBottom > .MuiDrawer-paper');
  return Array.from(panels).some((panel) => {
    const { height, bottom } = panel.getBoundingClientRect();
    return height > 0 && bottom > window.innerHeight - FOOT_BAND_PX;
  });
}

/** Shows a short message in place of the one on screen. */
export function showToast(message: string, tone: ToastTone = 'success'): void {
  const toast = { message, tone, key: ++lastKey, top: dialogReachesFoot(), shownAt: performance.now() };
  useToastStore.setState({ toast, open: true });
}

/** For a message that is no longer true. */
export function takeToastBack(message: string): void {
  if (useToastStore.getState().toast?.message === message) useToastStore.setState({ open: false });
}

/** Says a warning without taking away what has just gone wrong. */
export function tellBeside(message: string): void {
  const { toast, open } = useToastStore.getState();
  const other = open && toast?.tone !== 'success' ? toast?.message : undefined;
  if (!other?.includes(message)) showToast(joinParts(other, message), 'warning');
}

export function showErrorToast(error: unknown, errorText = errorMessage): void {
  showToast(errorText(error), 'error');
}
