import { useEffect, useState } from 'react';
import { t } from '#platform/messages.ts';
import { showToast } from '#ui/toast.ts';
import { type CounterDialog, isLaterDialog, type ShowDialog } from '../state/counterDialog.ts';

/**
 * Fetches the later dialogs once the screen shows, so that F2 opens at once and loses no key. With `lazy` the
 * first opening would wait, and a failed fetch would take the bill off the screen.
 */
export function useLaterDialog(dialog: CounterDialog | null, show: ShowDialog) {
  const [loaded, setLoaded] = useState<typeof import('./LaterDialog.tsx') | null>(null);
  const wanted = dialog !== null && isLaterDialog(dialog);
  useEffect(() => {
    if (loaded) return;
    import('./LaterDialog.tsx').then(setLoaded, () => {
      if (!wanted) return;
      show(null);
      showToast(t('errors.NETWORK'), 'error');
    });
  }, [loaded, wanted, show]);
  return loaded;
}
