/*
 * Passes codes from the camera on to the count, one after another, until the person closes it.
 * Each reading goes through a repeat filter first, and a code that gets through sets a short
 * flash.
 */
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { CameraView } from '#topics/footwear/CameraView.tsx';
import { createRepeatFilter } from './repeatFilter.ts';

const FLASH_MS = 180;

/** Reads box after box until it is closed. */
export function AuditCameraScanner({ onCode, onClose }: { onCode: (code: string) => unknown; onClose: () => void }) {
  const t = useT();
  // Passed as a function, so React creates one filter and keeps it; a new one per render would
  // forget the last code.
  const [filter] = useState(createRepeatFilter);
  const [taken, setTaken] = useState(false);

  function read(code: string): 'continue' {
    if (filter.takes(code)) {
      onCode(code);
      setTaken(true);
      setTimeout(() => setTaken(false), FLASH_MS);
    }
    // Returned for refused codes too, so the camera goes on reading.
    return 'continue';
  }

  return (
    <Stack spacing={1}>
      <CameraView onRead={read} onBlankFrame={() => filter.blankFrame()} continuous={{ taken }} />
      <Button variant="outlined" onClick={onClose} sx={{ minHeight: 44 }}>
        {t('stockops.audit.closeCamera')}
      </Button>
    </Stack>
  );
}
