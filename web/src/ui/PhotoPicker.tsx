import CloseIcon from '@mui/icons-material/Close';
import PhotoCameraOutlinedIcon from '@mui/icons-material/PhotoCameraOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { type ChangeEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { matchesMedia } from '#platform/device.ts';
import { buildUploadUrl, uploadFile } from '#platform/files.ts';
import { errorMessage, useT } from '#platform/messages.ts';
import { COVER, THUMB } from './AttachmentThumbs.tsx';
import { CameraDialog } from './CameraDialog.tsx';
import { downscalePhoto } from './photo.ts';

interface Props {
  kind: 'logo' | 'article' | 'claim' | 'repair' | 'receipt';
  /** The stored file names. */
  value: readonly string[];
  onChange: (files: string[]) => void;
  max?: number;
  label?: ReactNode;
}

const REMOVE = {
  position: 'absolute',
  top: 2,
  right: 2,
  p: 0.25,
  color: 'common.white',
  '&&': { minWidth: 28, minHeight: 28, bgcolor: 'rgba(0, 0, 0, 0.6)' },
};

export function PhotoPicker({ kind, value, onChange, max = 4, label }: Props) {
  const t = useT();
  const labelId = useId();
  const touch = matchesMedia('(pointer: coarse)');
  const chooser = useRef<HTMLInputElement>(null);
  const [cameraOpen, setCameraOpen] = useState(false);

  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<unknown>(null);
  const picker = useRef<HTMLDivElement>(null);

  // The form is filled in further while a photo uploads, so the name joins the list as it stands by then.
  const current = useRef({ value, onChange });
  useEffect(() => {
    current.current = { value, onChange };
  });

  async function upload(photo: Blob) {
    const itsPicker = picker.current;
    setBusy(true);
    setError(null);
    try {
      const file = await uploadFile(kind, await downscalePhoto(photo));
      // Once its form is gone, the next entry may stand where this one did.
      if (itsPicker?.isConnected) current.current.onChange([...current.current.value, file].slice(0, max));
    } catch (failure) {
      setError(failure);
    } finally {
      setBusy(false);
    }
  }

  function addChosenFile({ target }: ChangeEvent<HTMLInputElement>) {
    const file = target.files?.[0];
    if (file) void upload(file);
    target.value = '';
  }

  function addShot(jpeg: Blob) {
    setCameraOpen(false);
    void upload(jpeg);
  }

  const chooseFile = () => chooser.current?.click();
  return (
    <Box
      ref={picker}
      role="group"
      data-awaits={busy ? 'PHOTO_UPLOADING' : undefined}
      aria-labelledby={label ? labelId : undefined}
    >
      {label && (
        <Typography id={labelId} variant="body2" color="textSecondary" sx={{ mb: 0.75 }}>
          {label}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
        {value.map((file) => (
          <Box key={file} sx={{ ...THUMB, position: 'relative' }}>
            <img src={buildUploadUrl(file)} alt={t('common.photo')} style={COVER} />
            <IconButton
              aria-label={t('common.removePhoto')}
              onClick={() => onChange(value.filter((other) => other !== file))}
              sx={REMOVE}
            >
              <CloseIcon sx={{ fontSize: 16 }} />
            </IconButton>
          </Box>
        ))}
        {value.length < max && (
          <>
            <Button
              loading={busy}
              onClick={touch ? chooseFile : () => setCameraOpen(true)}
              sx={{ ...THUMB, borderStyle: 'dashed', borderColor: 'primary.light', flexDirection: 'column', gap: 0.5 }}
            >
              <PhotoCameraOutlinedIcon />
              {t('common.photo')}
            </Button>
            {!touch && (
              <Button size="small" disabled={busy} onClick={chooseFile}>
                {t('common.choosePhoto')}
              </Button>
            )}
          </>
        )}
      </Box>
      {Boolean(error) && (
        <Typography role="alert" variant="caption" component="p" color="error" sx={{ mt: 0.5 }}>
          {errorMessage(error)}
        </Typography>
      )}
      <input
        ref={chooser}
        hidden
        type="file"
        accept="image/*"
        capture={touch ? 'environment' : undefined}
        onChange={addChosenFile}
      />
      <CameraDialog open={cameraOpen} onClose={() => setCameraOpen(false)} onShot={addShot} />
    </Box>
  );
}
