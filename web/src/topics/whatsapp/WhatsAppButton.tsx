import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Button, { type ButtonProps } from '@mui/material/Button';
import { useState, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';

const DOUBLE_CLICK_MS = 1000;

/**
 * One press, one message: `sending` lasts until a returned promise has settled and, as the server may be quicker than
 * the second click of a double click, a moment longer.
 */
function useSendOnce(send: () => unknown) {
  const [sending, setSending] = useState(false);

  function press() {
    const outcome = send();
    if (!(outcome instanceof Promise)) return;
    setSending(true);
    void outcome.finally(() => setTimeout(() => setSending(false), DOUBLE_CLICK_MS));
  }

  return { sending, press };
}

interface Props extends Pick<ButtonProps, 'disabled' | 'fullWidth' | 'variant' | 'size'> {
  onClick: () => unknown;
  label?: ReactNode;
}

export function WhatsAppButton({ onClick, label, disabled, ...button }: Props) {
  const t = useT();
  const { sending, press } = useSendOnce(onClick);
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

/** The same for a row of a list. */
export function WhatsAppAction({ label, onClick }: { label: string; onClick: () => unknown }) {
  const { sending, press } = useSendOnce(onClick);
  return <IconAction label={label} icon={WhatsAppIcon} color="success" disabled={sending} onClick={press} />;
}
