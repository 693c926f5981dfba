import { useEffect, useState } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { t } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { type CounterDialog, isLaterDialog, type ShowDialog } from '../state/counterDialog.ts';

/** A cashier who already has a pair in hand scans it before this. */
const FIRST_SCAN_MS = 1000;

/**
 * Fetches the later dialogs once the screen has taken its first scan, or when one is opened. With `lazy` the first
 * opening would always wait, and a failed fetch would take the bill off the screen.
 */
export function useLaterDialog(dialog: CounterDialog | null, show: ShowDialog) {
  const [loaded, setLoaded] = useState<typeof import('./LaterDialog.tsx') | null>(null);
  const wanted = dialog !== null && isLaterDialog(dialog);
  useTypeAhead(wanted && !loaded && 'answer');
  useEffect(() => {
    if (loaded) return;
    const load = () =>
      import('./LaterDialog.tsx').then(setLoaded, () => {
        if (!wanted) return;
        show(null);
        showToast(t('errors.NETWORK'), 'error');
      });
    const timer = setTimeout(load, wanted ? 0 : FIRST_SCAN_MS);
    return () => clearTimeout(timer);
  }, [loaded, wanted, show]);
  return loaded;
}
