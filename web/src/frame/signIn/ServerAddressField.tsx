/*
 * Lets the server's address be typed behind a fold-out link and stores it in its normalised form.
 * An address that is refused is neither stored nor handed to the parent, and the help text turns
 * into the error until the next keystroke.
 */
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { normaliseServerAddress, storedServerAddress, storeServerAddress } from '#platform/serverAddress.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { AuthForm } from './AuthFrame.tsx';
import { FoldOut } from './FoldOut.tsx';

export function ServerAddressField({ onSaved }: { onSaved: (address: string) => void }) {
  const t = useT();
  // The function itself is passed, so React reads the stored address only for the first drawing.
  const [typed, setTyped] = useState(storedServerAddress);
  const [invalid, setInvalid] = useState(false);

  function type(text: string) {
    setTyped(text);
    setInvalid(false);
  }

  function save() {
    const address = normaliseServerAddress(typed);
    if (address === null) return setInvalid(true);
    // Stored before the parent hears of it, so that whatever onSaved sets off can already read the
    // new address.
    storeServerAddress(address);
    setTyped(address);
    onSaved(address);
  }

  // This brings a form of its own, so it must not be placed inside another one.
  return (
    <FoldOut label={t('auth.serverAddress')}>
      <AuthForm onSubmit={save}>
        <Stack direction="row" spacing={1} sx={{ alignItems: 'flex-start' }}>
          <TextInput
            autoFocus
            aria-label={t('auth.serverAddress')}
            placeholder="http://192.168.1.10:4320"
            value={typed}
            onChange={type}
            error={invalid}
            helperText={t(invalid ? 'auth.serverInvalid' : 'auth.serverHelp')}
          />
          <Button type="submit" variant="outlined" sx={{ flexShrink: 0 }}>
            {t('common.save')}
          </Button>
        </Stack>
      </AuthForm>
    </FoldOut>
  );
}
