import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { sessionStore } from '#platform/session.ts';
import { readOutbox } from '#topics/offline/outbox.ts';

const QUIET = { color: 'text.secondary', fontWeight: 500, minHeight: 32 };

/** Null when the outbox cannot be read, which is not the same as knowing it to be empty. */
const countWaitingBills = () =>
  readOutbox().then(
    (outbox) => outbox.filter(({ status }) => status !== 'BOOKED').length,
    () => null,
  );

/**
 * The ways out of the shop. Only this device can send the offline bills that wait on it: once it is removed they have to be
 * entered again, and while it works in another shop they go on waiting. So neither way is taken unasked while there are any.
 */
export function ForgetDevice() {
  const t = useT();
  const { forgetDevice, leaveShop } = sessionStore.getState();
  const [question, setQuestion] = useState<{ removing: boolean; waiting: number | null } | null>(null);

  async function ask({ removing }: { removing: boolean }) {
    const waiting = await countWaitingBills();
    if (removing || waiting) setQuestion({ removing, waiting });
    else leaveShop();
  }

  return (
    <Stack>
      {question ? (
        <Alert
          severity="warning"
          sx={{ textAlign: 'start', mb: 1 }}
          action={
            <Button color="inherit" size="small" onClick={question.removing ? forgetDevice : leaveShop}>
              {t('common.confirm')}
            </Button>
          }
        >
          {Boolean(question.waiting) && <b>{t('offline.stillWaiting', { count: question.waiting })} </b>}
          {question.removing && t('auth.forgetConfirm')}
        </Alert>
      ) : (
        <Button size="small" sx={QUIET} onClick={() => void ask({ removing: true })}>
          {t('auth.forgetDevice')}
        </Button>
      )}
      <Button size="small" sx={QUIET} onClick={() => void ask({ removing: false })}>
        {t('auth.ownerLoginHere')}
      </Button>
    </Stack>
  );
}
