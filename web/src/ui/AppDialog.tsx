import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { useIsNarrowScreen } from './screen.ts';

export interface DialogFrameProps {
  /** Leave it out when the dialog is mounted only while it shows, which also gives each opening a fresh state. */
  open?: boolean;
  title: ReactNode;
  subtitle?: ReactNode;
  maxWidth?: 'xs' | 'sm' | 'md' | 'lg';
  /** Stays a small box on a phone, where other dialogs fill the screen. */
  compact?: boolean;
  onClose: () => void;
  children?: ReactNode;
}

interface Props extends DialogFrameProps {
  /** The buttons at the foot; Close when none are given. */
  actions?: ReactNode;
  /** Makes the dialog a form, so that Enter in a field presses its submit button. */
  onSubmit?: () => void;
}

const FORM_STYLE = { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0 } as const;

/**
 * What an answer adds makes it longer at its foot. In the middle of the window, all its buttons would move with that.
 * A low window has no room to spare above it.
 */
const HANGING = {
  '& .MuiDialog-container': { alignItems: 'flex-start', pt: { sm: 'clamp(0px, 100vh - 620px, 10vh)' } },
};

export function AppDialog({
  open = true,
  title,
  subtitle,
  maxWidth = 'sm',
  compact,
  onClose,
  actions,
  onSubmit,
  children,
}: Props) {
  const t = useT();
  const fullScreen = useIsNarrowScreen() && !compact;
  const body = (
    <>
      <DialogTitle sx={{ pb: subtitle ? 0.25 : 1 }}>{title}</DialogTitle>
      {subtitle && (
        <Typography variant="body2" component="div" color="textSecondary" sx={{ px: 3, pb: 1 }}>
          {subtitle}
        </Typography>
      )}
      {/* The top padding leaves room for the first field's floating label. */}
      <DialogContent
        sx={{
          display: 'flex',
          flexDirection: 'column',
          gap: 2,
          pb: 1,
          // A field that is typed in stays clear of what may stand fixed at the foot, such as the change to return.
          scrollPaddingBottom: 88,
          '&&': { pt: 1 },
          '& > *': { flexShrink: 0 },
          '& > .MuiAlert-root': { mb: 0 },
        }}
      >
        {children}
      </DialogContent>
      <DialogActions>{actions ?? <Button onClick={onClose}>{t('common.close')}</Button>}</DialogActions>
    </>
  );
  return (
    <Dialog open={open} onClose={() => onClose()} fullWidth maxWidth={maxWidth} fullScreen={fullScreen} sx={HANGING}>
      {onSubmit ? (
        <form
          noValidate
          style={FORM_STYLE}
          onSubmit={(event) => {
            event.preventDefault();
            // React carries events out of a dialog into the form that opened it.
            event.stopPropagation();
            onSubmit();
          }}
        >
          {body}
        </form>
      ) : (
        body
      )}
    </Dialog>
  );
}
