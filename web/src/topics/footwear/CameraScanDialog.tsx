import { useRef } from 'react';
import { useTakeScans } from '#hands/codeTakers.ts';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { CameraView } from './CameraView.tsx';
import { vibrate } from './useCameraScan.ts';

interface Props {
  open?: boolean;
  onClose: () => void;
  /** Gets one code for each opening. Closing the dialog is the caller's business. */
  onCode: (code: string) => unknown;
}

export function CameraScanDialog({ open = true, onClose, onCode }: Props) {
  const t = useT();
  const place = useRef<HTMLDivElement>(null);
  useTakeScans(place, onCode, open);
  if (!open) return null;

  function deliver(code: string) {
    vibrate(60);
    onCode(code);
    return 'stop' as const;
  }

  return (
    <AppDialog compact title={t('scan.title')} onClose={onClose}>
      <div ref={place}>
        <CameraView onRead={deliver} />
      </div>
    </AppDialog>
  );
}
