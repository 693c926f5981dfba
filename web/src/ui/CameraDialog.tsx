import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { AppDialog } from './AppDialog.tsx';
import { captureFrame } from './photo.ts';
import { useCamera } from './useCamera.ts';

interface Props {
  open?: boolean;
  onClose: () => void;
  onShot: (jpeg: Blob) => void;
}

export function CameraDialog({ open = true, ...props }: Props) {
  return open && <OpenCameraDialog {...props} />;
}

function OpenCameraDialog({ onClose, onShot }: Props) {
  const t = useT();
  const { attach, video, failure } = useCamera();

  async function shoot() {
    const jpeg = video && (await captureFrame(video));
    if (jpeg) onShot(jpeg);
  }

  return (
    <AppDialog
      title={t('common.takePhoto')}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('common.cancel')}</Button>
          <Button variant="contained" disabled={!video} onClick={shoot}>
            {t('common.takePhoto')}
          </Button>
        </>
      }
    >
      {failure ? (
        <Typography role="alert" color="error">
          {t('scan.errors.failed')}
        </Typography>
      ) : (
        <video ref={attach} playsInline muted style={{ width: '100%', background: '#000', borderRadius: 10 }} />
      )}
    </AppDialog>
  );
}
