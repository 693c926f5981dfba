import { create } from 'zustand';
import { matchesMedia } from './device.ts';
import { errorMessage, t } from './messages.ts';

export type ToastTone = 'success' | 'error' | 'warning' | 'info';

interface Toast {
  message: string;
  tone: ToastTone;
  key: number;
  top: boolean;
  shownAt: number;
}

/** In this band at the foot of the window, a toast would cover the buttons of a dialog, or the one that saves the page. */
const FOOT_BAND_PX = 160;
const TOAST_WIDTH_PX = 600;
const MUST_SHOW = '.MuiDialog-paper, .MuiDrawer-anchorBottom > .MuiDrawer-paper, main .MuiButton-contained, main .pay';
let lastKey = 0;

export const useToastStore = create<{ toast: Toast | null; open: boolean }>(() => ({ toast: null, open: false }));

function isFootNeeded(): boolean {
  // There lies the keyboard of a phone.
  if (matchesMedia('(pointer: coarse)') && document.activeElement?.matches('input, textarea')) return true;
  const { innerWidth, innerHeight } = window;
  return Array.from(document.querySelectorAll(MUST_SHOW)).some((element) => {
    const { height, left, top, bottom } = element.getBoundingClientRect();
    const isBeside = left > (innerWidth + TOAST_WIDTH_PX) / 2;
    return height > 0 && !isBeside && top < innerHeight && bottom > innerHeight - FOOT_BAND_PX;
  });
}

/** Shows a short message in place of the one on screen. */
export function showToast(message: string, tone: ToastTone = 'success'): void {
  const toast = { message, tone, key: ++lastKey, top: isFootNeeded(), shownAt: performance.now() };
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
  if (!other?.includes(message)) showToast(other ? `${other} · ${message}` : message, 'warning');
}

/** For a press that needs a total first. */
export const tellTotalPending = () => showToast(t('errors.TOTAL_PENDING'), 'info');

export function showErrorToast(error: unknown, errorText = errorMessage): void {
  showToast(errorText(error), 'error');
}
