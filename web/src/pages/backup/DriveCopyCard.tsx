/*
 * Shows how the Drive copy of the backups stands and offers the steps that fit: turning the
 * setting on, connecting, copying the latest backup or disconnecting. The card only reads the
 * status that it is given, and the components below it post the changes, all but the copy button
 * looking at the person's rights first. Copying and disconnecting refresh the backup queries, so
 * the new status comes back down from the page. Connecting leaves the app for the consent page
 * instead, and useDriveReturn finishes it when the tab comes back.
 */
import type { DriveBackupStatus } from '@mirvo/domain/api/backup.ts';
import AddToDriveOutlinedIcon from '@mui/icons-material/AddToDriveOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { saveSettings } from '#topics/settings/api.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDateTime } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { copyLatestToDrive, disconnectDrive, refreshBackups } from './api.ts';
import { backupErrorText } from './backupTexts.ts';
import { canLeaveForConsent, leaveForConsent } from './driveConnection.ts';

/**
 * The notice that copies are off doesn't replace the rest: with enabled false and connected true,
 * the account, the last copy and the copy button still show below it.
 */
export function DriveCopyCard({ status, hasCopy }: { status: DriveBackupStatus; hasCopy: boolean }) {
  const t = useT();
  const { provider, enabled, connected, accountEmail, lastUploadAt, lastStatus, lastError } = status;
  // Test mode has no account to join, so neither connecting nor disconnecting is offered, and
  // copying is offered without a connection.
  const testMode = provider === 'MOCK';
  const link = connected ? 'connected' : 'notConnected';

  return (
    <SectionCard
      title={
        <TitleWithChips title={<AddToDriveOutlinedIcon color="primary" />}>{t('backup.drive.title')}</TitleWithChips>
      }
      actions={
        <ToneChip
          tone={testMode ? 'warning' : connected ? 'success' : 'default'}
          label={t(`backup.drive.${testMode ? 'testMode' : link}`)}
        />
      }
    >
      <Stack sx={{ gap: 1.5, overflowWrap: 'anywhere', '& > .MuiAlert-root': { mb: 0 } }}>
        <SettingsHint>{t('backup.drive.what')}</SettingsHint>
        {testMode && <Alert severity="warning">{t('backup.drive.mockNote')}</Alert>}
        {!enabled && <DriveOffNotice />}
        {connected && accountEmail && (
          <Typography variant="body2">{t('backup.drive.account', { email: accountEmail })}</Typography>
        )}
        <Typography variant="body2">
          {lastUploadAt ? t('backup.drive.lastCopy', { when: formatDateTime(lastUploadAt) }) : t('backup.drive.never')}
          {lastStatus && (
            <>
              {' · '}
              <b>{t(`backup.driveStatus.${lastStatus}`)}</b>
            </>
          )}
        </Typography>
        {lastStatus === 'FAILED' && <Alert severity="error">{backupErrorText(lastError)}</Alert>}
        {(connected || testMode) && <CopyNowButton hasCopy={hasCopy} />}
        {!testMode && (connected ? <DisconnectButton /> : <ConnectButton />)}
      </Stack>
    </SectionCard>
  );
}

function DriveOffNotice() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Three cases follow: with the edit right the setting can be turned on right here, with
  // can('settings') alone there is a link to the settings page, and without either only the text
  // remains.
  const mayEdit = can('settings', 'edit');
  // Refreshing ['backup'] also fetches the Drive status again, and the notice disappears once that
  // says enabled.
  const turningOn = usePosting(() => saveSettings({ driveBackup: true }), {
    success: t('backup.drive.turnedOn'),
    refresh: [['shop'], ['backup']],
  });
  // Without as const the values would widen to plain strings, which the Button props don't accept
  // when spread.
  const look = { variant: 'outlined', color: 'inherit', size: 'small', sx: { mt: 1 } } as const;
  return (
    <Alert severity="info">
      <div>{t(mayEdit ? 'backup.drive.off' : 'backup.drive.offAskOwner')}</div>
      {mayEdit && (
        <Button {...look} disabled={turningOn.busy} onClick={() => void turningOn.run()}>
          {t('backup.drive.turnOn')}
        </Button>
      )}
      {!mayEdit && can('settings') && (
        <Button {...look} component={Link} to="/settings">
          {t('backup.drive.openSettings')}
        </Button>
      )}
    </Alert>
  );
}

/**
 * Stays disabled while there is no stored backup, since there would be nothing to copy.
 */
function CopyNowButton({ hasCopy }: { hasCopy: boolean }) {
  const t = useT();
  const copying = usePosting(() => copyLatestToDrive().finally(refreshBackups), {
    // The request can succeed although the copy failed, so the outcome is read from driveStatus.
    // Anything but 'OK' yields a pair of text and 'error' instead of a plain text.
    success: ({ driveStatus, driveError }) =>
      driveStatus === 'OK' ? t('backup.drive.copied') : [backupErrorText(driveError), 'error'],
  });
  return (
    <Button variant="outlined" disabled={copying.busy || !hasCopy} onClick={() => void copying.run()}>
      {t(copying.busy ? 'backup.drive.copying' : 'backup.drive.copyNow')}
    </Button>
  );
}

function ConnectButton() {
  const t = useT();
  const { isOwner } = useCurrentStaffRights();
  // A success needs no message because the browser is then already on its way to the consent page.
  // A failure stays in leaving.error and is shown above the button.
  const leaving = usePosting(leaveForConsent, { inline: true });
  if (!isOwner) return <SettingsHint>{t('backup.drive.ownerConnects')}</SettingsHint>;
  // In the desktop app, or on a page without a web address, the consent could not lead back here,
  // so a hint takes the place of the button.
  if (!canLeaveForConsent()) return <SettingsHint>{t('backup.drive.connectFromBrowser')}</SettingsHint>;
  return (
    <>
      <ErrorAlert error={leaving.error} />
      <Button variant="contained" disabled={leaving.busy} onClick={() => void leaving.run()}>
        {t('backup.drive.connect')}
      </Button>
    </>
  );
}

function DisconnectButton() {
  const t = useT();
  const { isOwner } = useCurrentStaffRights();
  const [asking, setAsking] = useState(false);
  // Others see no button at all, though Copy now remains open to them.
  if (!isOwner) return null;
  return (
    <>
      <Button color="error" onClick={() => setAsking(true)}>
        {t('backup.drive.disconnect')}
      </Button>
      <ConfirmDialog
        danger
        open={asking}
        title={t('backup.drive.disconnectTitle')}
        body={t('backup.drive.disconnectBody')}
        confirmLabel={t('backup.drive.disconnect')}
        onConfirm={() => disconnectDrive().finally(refreshBackups)}
        success={t('backup.drive.disconnected')}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
