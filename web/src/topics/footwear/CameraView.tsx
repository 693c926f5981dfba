import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { useCameraScan } from './useCameraScan.ts';

const CENTRED = { position: 'absolute', inset: 0, m: 'auto', color: 'common.white' };
const AIMING_FRAME = {
  position: 'absolute',
  inset: '25% 12%',
  border: 3,
  borderColor: 'secondary.main',
  borderRadius: 1,
  pointerEvents: 'none',
};

interface Props {
  onRead: Parameters<typeof useCameraScan>[0];
  onBlankFrame?: () => void;
  /** For scanning box after box on a page: a lower picture, whose frame lights up while `taken`. */
  continuous?: { taken: boolean };
}

const CONTINUOUS = { aspectRatio: { xs: '4 / 3', sm: '16 / 9' }, maxHeight: 360, mx: 'auto' };

/** The live picture with its aiming frame. The camera runs for as long as this is shown. */
export function CameraView({ onRead, onBlankFrame, continuous }: Props) {
  const t = useT();
  const { attach, starting, errorKey } = useCameraScan(onRead, onBlankFrame);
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
          ...(continuous && CONTINUOUS),
        }}
      >
        <video
          ref={attach}
          playsInline
          muted
          style={{ position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' }}
        />
        <Box
          sx={{
            ...AIMING_FRAME,
            ...(continuous && { inset: '28% 10%' }),
            ...(continuous?.taken && { borderColor: THEME_COLOURS.sizeIn.fg }),
          }}
        />
        {starting && <CircularProgress aria-label={t('common.loading')} sx={CENTRED} />}
      </Box>
      <Typography variant="body2" color="textSecondary" sx={{ mt: 1.5, textAlign: 'center' }}>
        {t('scan.hint')}
      </Typography>
    </Box>
  );
}
