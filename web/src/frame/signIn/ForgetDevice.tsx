import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { readOutbox } from '#offline/outbox.ts';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';

const QUIET = { color: 'text.secondary', fontWeight: 500, minHeight: 32 };

/** The two ways to unpair. Bills not yet sent can only be sent by this device, so neither strands them unasked. */
export function ForgetDevice() {
  const t = useT();
  const forgetDevice = useSession((session) => session.forgetDevice);
  const [question, setQuestion] = useState<{ waitingBills: number } | null>(null);

  async function leave({ alwaysAsk }: { alwaysAsk: boolean }) {
    // An outbox that cannot be read may hold bills.
    const outbox = await readOutbox().catch(() => null);
    if (!alwaysAsk && outbox?.length === 0) forgetDevice();
    else setQuestion({ waitingBills: outbox?.length ?? 0 });
  }

  return (
    <Stack>
      {question ? (
        <Alert
          severity="warning"
          sx={{ textAlign: 'start', mb: 1 }}
          action={
            <Button color="inherit" size="small" onClick={forgetDevice}>
              {t('common.confirm')}
            </Button>
          }
        >
          {question.waitingBills > 0 && (
            <Typography variant="inherit" sx={{ fontWeight: 700 }}>
              {t('nav.offlineBills')}: {t('offline.waiting', { count: question.waitingBills })}
            </Typography>
          )}
          {t('auth.forgetConfirm')}
        </Alert>
      ) : (
        <Button size="small" sx={QUIET} onClick={() => void leave({ alwaysAsk: true })}>
          {t('auth.forgetDevice')}
        </Button>
      )}
      <Button size="small" sx={QUIET} onClick={() => void leave({ alwaysAsk: false })}>
        {t('auth.ownerLoginHere')}
      </Button>
    </Stack>
  );
}
