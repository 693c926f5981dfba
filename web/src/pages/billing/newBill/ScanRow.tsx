import CloseIcon from '@mui/icons-material/Close';
import PhotoCameraIcon from '@mui/icons-material/PhotoCameraOutlined';
import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import SearchIcon from '@mui/icons-material/Search';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { memo, type Ref, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { ScanArea } from './columns.ts';
import type { ShowDialog } from './state/counterDialog.ts';

interface Props {
  field: Ref<HTMLInputElement>;
  error: string | null;
  online: boolean;
  onScan: (code: string) => void;
  onClearError: () => void;
  show: ShowDialog;
}

/** Keeps the text to itself, so that the keys of a scan redraw this row and not the bill. */
export const ScanRow = memo(function ScanRow({ field, error, online, onScan, onClearError, show }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const [text, setText] = useState('');
  return (
    <ScanArea>
      <Box
        component="form"
        onSubmit={(event) => {
          event.preventDefault();
          onScan(text);
          setText('');
        }}
        sx={{ display: 'flex', gap: 1 }}
      >
        <TextInput
          label={t('billing.scan.label')}
          placeholder={t('billing.scan.placeholder')}
          size="medium"
          inputRef={field}
          value={text}
          onChange={(typed) => {
            setText(typed);
            if (error) onClearError();
          }}
          error={error !== null}
          start={<QrCodeScannerIcon color="secondary" />}
          end={
            <IconAction
              label={t('billing.scan.camera')}
              icon={PhotoCameraIcon}
              edge="end"
              onClick={() => show({ kind: 'camera' })}
            />
          }
        />
        <Button
          variant="outlined"
          aria-label={t('billing.scan.search')}
          onClick={() => show({ kind: 'search' })}
          sx={{ flexShrink: 0, gap: 1, minWidth: 56, bgcolor: 'background.paper' }}
        >
          <SearchIcon />
          {!narrow && t('billing.scan.search')}
        </Button>
      </Box>
      {error && (
        <Alert
          severity="warning"
          action={
            <>
              {online && (
                <Button size="small" color="inherit" onClick={() => show({ kind: 'lost' })}>
                  {t('billing.lost.short')}
                </Button>
              )}
              <IconAction label={t('common.close')} icon={CloseIcon} onClick={onClearError} />
            </>
          }
          sx={{ alignItems: 'center', overflowWrap: 'anywhere', '& .MuiAlert-action': { pt: 0, alignItems: 'center' } }}
        >
          {error}
        </Alert>
      )}
    </ScanArea>
  );
});
