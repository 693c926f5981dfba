import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Dialog from '@mui/material/Dialog';
import Typography from '@mui/material/Typography';
import { type ReactNode, useState } from 'react';
import { buildUploadUrl } from '#platform/files.ts';
import { useT } from '#platform/messages.ts';

export const THUMB = { width: 84, height: 84, borderRadius: 1, border: 1, borderColor: 'divider', overflow: 'hidden' };
export const COVER = { display: 'block', width: '100%', height: '100%', objectFit: 'cover' } as const;

const isPdf = (file: string) => file.toLowerCase().endsWith('.pdf');

export function AttachmentThumbs({ files, label }: { files: readonly string[] | null | undefined; label?: ReactNode }) {
  const t = useT();
  const [zoomed, setZoomed] = useState<string | null>(null);
  if (!files?.length) return null;
  const close = () => setZoomed(null);
  return (
    <Box>
      {label && (
        <Typography variant="body2" color="textSecondary" sx={{ mb: 0.75 }}>
          {label}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
        {files.map((file) => (
          <ButtonBase
            key={file}
            aria-label={t('common.photo')}
            onClick={() => setZoomed(file)}
            sx={{ ...THUMB, font: 'inherit', fontWeight: 700, color: 'text.secondary' }}
          >
            {isPdf(file) ? 'PDF' : <img src={buildUploadUrl(file)} alt="" style={COVER} />}
          </ButtonBase>
        ))}
      </Box>
      {zoomed && (
        <Dialog open onClose={close} maxWidth="md" slotProps={{ paper: { 'aria-label': t('common.photo') } }}>
          {isPdf(zoomed) ? (
            <Button
              variant="contained"
              href={buildUploadUrl(zoomed) ?? ''}
              target="_blank"
              rel="noopener noreferrer"
              sx={{ m: 3 }}
            >
              {t('common.open')}
            </Button>
          ) : (
            <ButtonBase aria-label={t('common.close')} onClick={close} sx={{ cursor: 'zoom-out' }}>
              <img
                src={buildUploadUrl(zoomed)}
                alt=""
                style={{ display: 'block', maxWidth: '100%', maxHeight: '85vh' }}
              />
            </ButtonBase>
          )}
        </Dialog>
      )}
    </Box>
  );
}
