/*
 * Lets the signed-in person change their own PIN. The three typed values live in useForm;
 * submitting the form runs save, which sends the new PIN with the current one and shows a failure
 * in the ErrorAlert above the button. The repeated PIN is compared here and is not sent.
 */
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import type { FormEvent } from 'react';
import { leadByEnter } from '#hands/pressKey.ts';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { changeMyPin } from '../api.ts';
import { PinField } from './PinField.tsx';

export function MyPinPage() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { values, field, reset } = useForm({ current: '', pin: '', repeated: '' });
  const { current, pin, repeated } = values;
  // An untouched repeat field is not called a mismatch. With 1234 typed and the repeat still empty
  // there is no error, yet the button stays disabled because the two differ.
  const differs = repeated !== '' && repeated !== pin;
  // An empty current PIN is sent as undefined, not as an empty string.
  const save = usePosting(() => changeMyPin({ pin, current: current || undefined }), {
    inline: true,
    endsForm: true,
    success: t('staff.myPinSaved'),
    refresh: [['staff']],
    // Clears all three PINs from the form once the change has succeeded.
    onSuccess: () => reset(),
  });

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault();
    void save.run();
  }

  return (
    <>
      <PageHeader title={t('staff.changeMyPin')} />
      <Card component="form" onSubmit={submit} sx={{ maxWidth: 360, p: 2 }}>
        <Stack onKeyDown={leadByEnter} sx={{ gap: 2, mb: 2 }}>
          <PinField autoFocus={!narrow} current label={t('auth.currentPin')} {...field('current')} />
          <PinField label={t('auth.newPin')} {...field('pin')} />
          <PinField
            label={t('auth.confirmPin')}
            error={differs}
            help={differs && t('auth.pinMismatch')}
            {...field('repeated')}
          />
        </Stack>
        <ErrorAlert error={save.error} />
        <Button
          type="submit"
          variant="contained"
          fullWidth
          disabled={pin.length < 4 || repeated !== pin}
          loading={save.busy}
        >
          {t('common.save')}
        </Button>
      </Card>
    </>
  );
}
