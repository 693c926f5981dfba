import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { readOutbox } from '#topics/offline/outbox.ts';

const QUIET = { color: 'text.secondary', fontWeight: 500, minHeight: 32 };

/** Null when the outbox cannot be read, which is not the same as knowing it to be empty. */
const countWaitingBills = () =>
  readOutbox().then(
    (outbox) => outbox.filter(({ status }) => status !== 'BOOKED').length,
    () => null,
  );

/** Both ways unpair the device. Only this pairing can send its offline bills, so neither does it unasked while any wait. */
export function ForgetDevice() {
  const t = useT();
  const forgetDevice = useSession((session) => session.forgetDevice);
  const [question, setQuestion] = useState<{ waiting: number | null } | null>(null);

  async function leave({ alwaysAsk }: { alwaysAsk: boolean }) {
    const waiting = await countWaitingBills();
    if (alwaysAsk || waiting !== 0) setQuestion({ waiting });
    else forgetDevice();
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
          {Boolean(question.waiting) && <b>{t('offline.stillWaiting', { count: question.waiting })} </b>}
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
