import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import IconButton from '@mui/material/IconButton';
import { type SyntheticEvent, useRef, useState } from 'react';
import { useTakeScans } from '#hands/codeTakers.ts';
import { useT } from '#platform/messages.ts';
import { CameraScanDialog } from './CameraScanDialog.tsx';

// The dialog is this field's child to React, which would hand the field its clicks and keys.
const keepFromField = (event: SyntheticEvent) => event.stopPropagation();

interface Props {
  onCode: (code: string) => unknown;
  /** Says what is to be scanned. */
  label?: string;
  disabled?: boolean;
  /** Only the field itself takes a gun's codes: those scanned elsewhere are for another. */
  cameraOnly?: boolean;
}

/**
 * The camera button at the end of a field. Its dialog closes with the first code read. Where a camera can read a code,
 * a gun can too, wherever the cursor is.
 */
export function CameraScanButton({ onCode, label, disabled, cameraOnly }: Props) {
  const t = useT();
  const [open, setOpen] = useState(false);
  const place = useRef<HTMLSpanElement>(null);
  useTakeScans(place, onCode, !disabled && !cameraOnly);

  function deliver(code: string) {
    setOpen(false);
    onCode(code);
  }

  return (
    <span ref={place} onClick={keepFromField} onMouseDown={keepFromField} onKeyDown={open ? keepFromField : undefined}>
      <IconButton
        title={label ?? t('scan.camera')}
        aria-label={label ?? t('scan.camera')}
        color="primary"
        edge="end"
        // Whoever types goes on to the next field.
        tabIndex={-1}
        disabled={disabled}
        onClick={() => setOpen(true)}
      >
        <QrCodeScannerIcon />
      </IconButton>

      <CameraScanDialog open={open} onClose={() => setOpen(false)} onCode={deliver} />
    </span>
  );
}
