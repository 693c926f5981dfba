import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { isWebAddress } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';

/** Long enough for the browser to follow the link before it leaves the page. */
const CLOSE_DELAY_MS = 300;

interface Props {
  link: string;
  text: string;
  onClose: () => void;
}

/** Stands in when the browser blocked the WhatsApp window: a link that the person clicks is never blocked. */
export function ReadyMessageDialog({ link, text, onClose }: Props) {
  const t = useT();
  return (
    <AppDialog
      title={t('money.wa.readyTitle')}
      maxWidth="xs"
      compact
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('common.close')}</Button>
          {isWebAddress(link) && (
            <Button
              variant="contained"
              color="success"
              startIcon={<WhatsAppIcon />}
              href={link}
              target="_blank"
              rel="noopener noreferrer"
              onClick={() => setTimeout(onClose, CLOSE_DELAY_MS)}
            >
              {t('money.wa.open')}
            </Button>
          )}
        </>
      }
    >
      <Typography sx={{ whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>{text}</Typography>
    </AppDialog>
  );
}
