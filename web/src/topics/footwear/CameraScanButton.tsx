import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import IconButton from '@mui/material/IconButton';
import { type SyntheticEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { CameraScanDialog } from './CameraScanDialog.tsx';

// The dialog is this field's child to React, which would hand the field its clicks and keys.
const keepFromField = (event: SyntheticEvent) => event.stopPropagation();

interface Props {
  onCode: (code: string) => unknown;
  /** Says what is to be scanned. */
  label?: string;
  disabled?: boolean;
}

/** The camera button at the end of a field. Its dialog closes with the first code read. */
export function CameraScanButton({ onCode, label, disabled }: Props) {
  const t = useT();
  const [open, setOpen] = useState(false);

  function deliver(code: string) {
    setOpen(false);
    onCode(code);
  }

  return (
    <span onClick={keepFromField} onMouseDown={keepFromField} onKeyDown={open ? keepFromField : undefined}>
      <IconButton
        title={label ?? t('scan.camera')}
        aria-label={label ?? t('scan.camera')}
        color="primary"
        edge="end"
        disabled={disabled}
        onClick={() => setOpen(true)}
      >
        <QrCodeScannerIcon />
      </IconButton>

      <CameraScanDialog open={open} onClose={() => setOpen(false)} onCode={deliver} />
    </span>
  );
}
