/*
 * Guides the pairing of a new device in two steps inside one dialog. The form asks for a kind and
 * a name, and submitting it requests a pairing code. Once the code arrives it is kept in state,
 * and its presence switches the dialog from the form to the codes. There is no way back to the
 * form: the viewer closes the dialog, and a fresh one starts empty.
 */
import type { PairingCode } from '@mirvo/domain/api/auth.ts';
import { DEVICE_KINDS, type DeviceKind } from '@mirvo/domain/permissions.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { TABULAR } from '#ui/theme.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { getPairingCode } from '../api.ts';

/** Asks what the device is, and then shows the one-time code to type on it. */
export function AddDeviceDialog({ onClose }: { onClose: () => void }) {
  const t = useT();
  const { values, field } = useForm<{ kind: DeviceKind; name: string }>({ kind: 'TABLET', name: '' });
  const [pairing, setPairing] = useState<PairingCode | null>(null);
  const { kind } = values;
  // The trimmed name is used both for the request and for the empty check, so a name made of
  // spaces cannot be submitted.
  const name = values.name.trim();
  // The billingCounter flag follows from the kind and is not asked for: DESKTOP sends true, any
  // other kind false. The reply goes straight into the pairing state, which moves the dialog on.
  const asking = usePosting(() => getPairingCode({ kind, name, billingCounter: kind === 'DESKTOP' }), {
    inline: true,
    onSuccess: setPairing,
  });

  // After the code is shown the submit button goes away, so the same dialog does not ask for a
  // second code, and Cancel turns into Done.
  const actions = (
    <>
      <Button onClick={onClose}>{t(pairing ? 'common.done' : 'common.cancel')}</Button>
      {!pairing && (
        <Button type="submit" variant="contained" disabled={name === ''} loading={asking.busy}>
          {t('devices.getCode')}
        </Button>
      )}
    </>
  );

  // The error alert belongs to the form step, so a failed request leaves the typed values in place
  // for another try.
  return (
    <AppDialog
      title={t('devices.add')}
      maxWidth="xs"
      compact
      actions={actions}
      onSubmit={() => void asking.run()}
      onClose={onClose}
    >
      {pairing ? (
        <PairingCodes {...pairing} />
      ) : (
        <>
          <OptionSelect
            label={t('devices.kind')}
            options={toOptions(DEVICE_KINDS, (option) => t(`common.deviceKinds.${option}`))}
            {...field('kind')}
          />
          <TextInput
            autoFocus
            label={t('devices.name')}
            placeholder={t('devices.namePlaceholder')}
            helperText={t('devices.ownSeries')}
            maxLength={80}
            {...field('name')}
          />
          <ErrorAlert error={asking.error} />
        </>
      )}
    </AppDialog>
  );
}

function PairingCodes({ shopCode, code, expiresInMinutes }: PairingCode) {
  const t = useT();
  // The caption also labels the group, which ties it to its code for screen readers. The wide
  // letter spacing makes the characters easier to copy by hand.
  const shown = (caption: string, text: string, fontSize: number, color?: string) => (
    <Box role="group" aria-label={caption} sx={{ textAlign: 'center' }}>
      <SettingsHint>{caption}</SettingsHint>
      <Typography sx={{ ...TABULAR, fontSize, color, fontWeight: 700, letterSpacing: '0.2em' }}>{text}</Typography>
    </Box>
  );
  return (
    <>
      <Typography>{t('devices.codeHelp')}</Typography>
      {shown(t('auth.shopCode'), shopCode, 28)}
      {shown(t('auth.pairCode'), code, 40, 'primary.main')}
      <Typography variant="caption" color="textSecondary" align="center">
        {t('devices.expires', { minutes: expiresInMinutes })}
      </Typography>
    </>
  );
}
