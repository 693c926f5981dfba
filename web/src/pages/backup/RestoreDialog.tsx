/*
 * Leads through two confirmations and then replaces the shop's records with those of a backup.
 * Both steps share one submit button, and the warned flag decides whether it moves on to the name
 * or starts the restore. The result of the restore is put into state, which swaps the dialog for a
 * closing view that ends in a logout. For a file from this device the upload reports its
 * percentage on the way, while a stored copy needs only its file name sent.
 */
import type { BackupFile, RestoreResult } from '@mirvo/domain/api/backup.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import WarningAmberIcon from '@mui/icons-material/WarningAmber';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { isSpeltAlike } from '#topics/settings/names.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDate } from '#ui/format.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { restoreBackupFile, restoreStoredBackup } from './api.ts';
import { backupLabel } from './backupTexts.ts';

/** A copy on the server, or a file chosen on this device. */
export type RestoreSource = BackupFile | File;

/** A warning, the shop's name typed by hand, and the outcome. It only moves forward. */
export function RestoreDialog({ source, onClose }: { source: RestoreSource; onClose: () => void }) {
  const t = useT();
  // Stays empty until the shop has loaded, and an empty name can never match, so the restore
  // remains out of reach until then.
  const shopName = useCurrentShop().data?.name.trim() ?? '';
  const { values, set, field } = useForm({ understood: false, warned: false, typedName: '' });
  // Null means that no share is known: before the first report, and throughout for a stored copy.
  const [percent, setPercent] = useState<number | null>(null);
  const [result, setResult] = useState<RestoreResult | null>(null);

  function restore() {
    if (!(source instanceof File)) return restoreStoredBackup(source.fileName);
    // Otherwise a second try would begin with the percentage at which the failed one stopped.
    setPercent(null);
    return restoreBackupFile(source, setPercent);
  }
  // With inline the error is shown inside the dialog, which stays open with the typed name in
  // place, so the restore can be tried again.
  const restoring = usePosting(restore, { inline: true, onSuccess: setResult });
  // Comes after the hooks above, because React needs the same hooks to run on each render.
  if (result) return <RestoreDone result={result} />;

  const { understood, warned, typedName } = values;
  // The test for an empty name keeps an untouched field from being compared with a name that
  // hasn't loaded.
  const nameMatches = shopName !== '' && isSpeltAlike(typedName, shopName);
  // While a restore runs, Cancel is disabled and onClose is ignored, so the dialog can't disappear
  // before the outcome is known. The submit button waits for the tick in the first step and for
  // the matching name in the second.
  return (
    <AppDialog
      title={<TitleWithChips title={<WarningAmberIcon color="error" />}>{t('backup.restore.title')}</TitleWithChips>}
      onClose={() => !restoring.busy && onClose()}
      onSubmit={() => (warned ? void restoring.run() : set({ warned: true }))}
      actions={
        <>
          <Button disabled={restoring.busy} onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            type="submit"
            variant="contained"
            color="error"
            disabled={restoring.busy || !(warned ? nameMatches : understood)}
          >
            {t(warned ? 'backup.restore.confirmButton' : 'common.next')}
          </Button>
        </>
      }
    >
      {warned ? (
        <>
          <Typography>{t('backup.restore.typeName')}</Typography>
          <Typography variant="h6" component="p" sx={{ fontWeight: 800, overflowWrap: 'anywhere' }}>
            {shopName}
          </Typography>
          <TextInput
            autoFocus
            label={t('backup.restore.shopNameLabel')}
            disabled={restoring.busy}
            {...field('typedName')}
          />
          {restoring.busy && <RestoreProgress percent={percent} />}
          <ErrorAlert error={restoring.error} />
        </>
      ) : (
        <>
          <Alert severity="error" icon={false} sx={{ fontWeight: 600, overflowWrap: 'anywhere' }}>
            {t('backup.restore.replaceWarn', { when: source instanceof File ? source.name : backupLabel(source) })}
          </Alert>
          <Typography>{t('backup.restore.lostAfter')}</Typography>
          <Typography>{t('backup.restore.safety')}</Typography>
          <Typography>{t('backup.restore.logout')}</Typography>
          <CheckField label={t('backup.restore.understand')} {...field('understood')} />
        </>
      )}
    </AppDialog>
  );
}

function RestoreProgress({ percent }: { percent: number | null }) {
  const t = useT();
  // At 100 the file has been sent but the server hasn't answered yet. So 99 gives the uploading
  // text and a bar filled to 99, while 100 and null both give the working text and a bar without a
  // value.
  const uploading = percent !== null && percent < 100;
  const text = uploading ? t('backup.restore.uploading', { pct: percent }) : t('backup.restore.working');
  return (
    <Stack role="status" sx={{ gap: 1 }}>
      <SettingsHint>{text}</SettingsHint>
      <LinearProgress aria-label={text} {...(uploading && { variant: 'determinate', value: percent })} />
    </Stack>
  );
}

function RestoreDone({ result: { rows, from, preRestoreBackup } }: { result: RestoreResult }) {
  const t = useT();
  // Signing out empties the query cache, so nothing of the replaced records stays on the device.
  const logout = useSession((session) => session.logout);
  // Closing does nothing here, which leaves the logout button as the only way on. The line about
  // the safety copy appears only when the result carries a preRestoreBackup.
  return (
    <AppDialog
      title={t('backup.restore.doneTitle')}
      onClose={() => undefined}
      actions={
        <Button variant="contained" onClick={logout}>
          {t('backup.restore.loginButton')}
        </Button>
      }
    >
      <Alert severity="success">
        {t('backup.restore.doneBody', { rows: formatCount(rows), date: formatDate(from.date) })}
      </Alert>
      {preRestoreBackup && <Typography>{t('backup.restore.safetyKept')}</Typography>}
      <Typography>{t('backup.restore.loginAgain')}</Typography>
    </AppDialog>
  );
}
