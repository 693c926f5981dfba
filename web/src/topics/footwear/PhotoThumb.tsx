/*
 * Frames a photo, or an icon where there is no file, in a square of `size` pixels that becomes a
 * button once `onClick` is given.
 */
import ImageOutlinedIcon from '@mui/icons-material/ImageOutlined';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { buildUploadUrl } from '#platform/files.ts';
import { useT } from '#platform/messages.ts';
import { COVER } from '#ui/AttachmentThumbs.tsx';

interface Props {
  file?: string | null;
  size?: number;
  onClick?: () => void;
}

const FRAME = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  flexShrink: 0,
  overflow: 'hidden',
  borderRadius: '8px',
  border: 1,
  borderColor: 'divider',
  bgcolor: '#F4EEE6',
};

export function PhotoThumb({ file, size = 56, onClick }: Props) {
  const t = useT();
  const sx = { ...FRAME, width: size, height: size };
  const picture = file ? (
    <img src={buildUploadUrl(file)} alt="" loading="lazy" style={COVER} />
  ) : (
    <ImageOutlinedIcon sx={{ fontSize: 28, color: 'divider' }} />
  );
  // The image has an empty `alt`, so the button needs a name of its own. Without a handler a plain
  // box keeps it out of the tab order.
  return onClick ? (
    <ButtonBase aria-label={t('common.photo')} onClick={onClick} sx={sx}>
      {picture}
    </ButtonBase>
  ) : (
    <Box sx={sx}>{picture}</Box>
  );
}
