import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';

const QUIET = { color: 'text.secondary', fontWeight: 500, minHeight: 32 };

export function ForgetDevice() {
  const t = useT();
  const forgetDevice = useSession((session) => session.forgetDevice);
  const [asking, setAsking] = useState(false);
  return (
    <Stack>
      {asking ? (
        <Alert
          severity="warning"
          sx={{ textAlign: 'start', mb: 1 }}
          action={
            <Button color="inherit" size="small" onClick={forgetDevice}>
              {t('common.confirm')}
            </Button>
          }
        >
          {t('auth.forgetConfirm')}
        </Alert>
      ) : (
        <Button size="small" sx={QUIET} onClick={() => setAsking(true)}>
          {t('auth.forgetDevice')}
        </Button>
      )}
      <Button size="small" sx={QUIET} onClick={forgetDevice}>
        {t('auth.ownerLoginHere')}
      </Button>
    </Stack>
  );
}
