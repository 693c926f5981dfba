/*
 * Shows the camera picture and passes onRead to useCameraScan, which does the scanning. The hook's
 * attach becomes the ref of the video element, its starting flag lays a spinner over the picture,
 * and an errorKey replaces the whole view with a translated message.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { useCameraScan } from './useCameraScan.ts';

const CENTRED = { position: 'absolute', inset: 0, m: 'auto', color: 'common.white' };
/**
 * With 25% cut off above and below and 12% at either side, the frame spans half the height and 76%
 * of the width. It is a drawing only: useCameraScan isn't told of it.
 */
const AIMING_FRAME = {
  position: 'absolute',
  inset: '25% 12%',
  border: 3,
  borderColor: 'secondary.main',
  borderRadius: 1,
  pointerEvents: 'none',
};

/** The live picture with its aiming frame. The camera runs for as long as this is shown. */
export function CameraView({ onRead }: { onRead: Parameters<typeof useCameraScan>[0] }) {
  const t = useT();
  const { attach, starting, errorKey } = useCameraScan(onRead);
  if (errorKey)
    return (
      <Typography role="alert" color="error">
        {t(`scan.errors.${errorKey}`)}
      </Typography>
    );
  return (
    <Box>
      <Box
        sx={{
          position: 'relative',
          aspectRatio: '4 / 3',
          bgcolor: 'common.black',
          borderRadius: 1,
          overflow: 'hidden',
        }}
      >
        <video
          ref={attach}
          playsInline
          muted
          style={{ position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' }}
        />
        <Box sx={AIMING_FRAME} />
        {starting && <CircularProgress aria-label={t('common.loading')} sx={CENTRED} />}
      </Box>
      <Typography variant="body2" color="textSecondary" sx={{ mt: 1.5, textAlign: 'center' }}>
        {t('scan.hint')}
      </Typography>
    </Box>
  );
}
