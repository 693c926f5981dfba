/*
 * Has a PIN typed twice and posts it, calling onDone once that has succeeded. Both entries are cut
 * to at most six digits, and the button opens at four in each. They are compared only at the
 * submit, and a mismatch is shown in place of an error from the posting.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { digitsOnly } from '#hands/digits.ts';
import { goToNextText } from '#hands/pressKey.ts';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { setMyPin } from './api.ts';
import { AuthForm, AuthFrame, AuthHeading } from './AuthFrame.tsx';

/**
 * "new-password" asks password managers not to fill in a stored one, and "numeric" brings up a
 * digit keyboard on touch screens.
 */
const PIN_FIELD = { type: 'password', inputMode: 'numeric', autoComplete: 'new-password' } as const;

export function OwnerPinSetup({ onDone }: { onDone: () => void }) {
  const t = useT();
  const [pin, setPin] = useState('');
  const [repeated, setRepeated] = useState('');
  const [mismatch, setMismatch] = useState(false);
  const saving = usePosting(() => setMyPin({ pin }), { inline: true, endsForm: true, onSuccess: onDone });

  // With 1234 and 1243 nothing is posted, and the message stays until the next save compares them
  // again.
  function save() {
    setMismatch(pin !== repeated);
    if (pin === repeated) void saving.run();
  }

  // Enter in the first field moves on to the next one. While the second is still short, the
  // disabled button keeps the browser from submitting.
  return (
    <AuthFrame>
      <AuthHeading title={t('auth.setOwnerPin')} sub={t('auth.setOwnerPinHelp')} />
      <AuthForm onSubmit={save}>
        <TextInput
          {...PIN_FIELD}
          autoFocus
          onKeyDown={({ key }) => key === 'Enter' && goToNextText()}
          label={t('auth.newPin')}
          value={pin}
          onChange={(typed) => setPin(digitsOnly(typed, 6))}
        />
        <TextInput
          {...PIN_FIELD}
          label={t('auth.confirmPin')}
          value={repeated}
          onChange={(typed) => setRepeated(digitsOnly(typed, 6))}
        />
        {mismatch ? <Alert severity="error">{t('auth.pinMismatch')}</Alert> : <ErrorAlert error={saving.error} />}
        <Button
          type="submit"
          variant="contained"
          size="large"
          disabled={saving.busy || pin.length < 4 || repeated.length < 4}
        >
          {t('common.save')}
        </Button>
      </AuthForm>
    </AuthFrame>
  );
}
