import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Button, { type ButtonProps } from '@mui/material/Button';
import { useState, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';

interface Props extends Pick<ButtonProps, 'disabled' | 'fullWidth' | 'variant' | 'size'> {
  /** The button is off until a returned promise has settled, so that a double click sends one message. */
  onClick: () => unknown;
  label?: ReactNode;
}

export function WhatsAppButton({ onClick, label, disabled, ...button }: Props) {
  const t = useT();
  const [sending, setSending] = useState(false);

  function press() {
    const outcome = onClick();
    if (!(outcome instanceof Promise)) return;
    setSending(true);
    void outcome.finally(() => setSending(false));
  }

  return (
    <Button
      variant="outlined"
      color="success"
      startIcon={<WhatsAppIcon />}
      disabled={disabled || sending}
      onClick={press}
      sx={{ minHeight: 44 }}
      {...button}
    >
      {label ?? t('common.whatsapp')}
    </Button>
  );
}
