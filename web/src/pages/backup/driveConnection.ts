import type { DriveConnectRequest } from '@mirvo/domain/api/backup.ts';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { isDesktop } from '#platform/bridge.ts';
import { DRIVE_PENDING_KEY } from '#platform/driveReturn.ts';
import { isWebAddress } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { isRecord } from '#platform/record.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { tabStorage } from '#platform/storage.ts';
import { showToast } from '#platform/toast.ts';
import { usePosting } from '#ui/usePosting.ts';
import { connectDrive, getDriveConsent, refreshBackups } from './api.ts';

/** Google can only send the owner back to a page that has a web address. */
export const canLeaveForConsent = () => !isDesktop() && isWebAddress(location.href);

export async function leaveForConsent(): Promise<void> {
  const redirectUri = new URL('./', location.href).href;
  const { url, state } = await getDriveConsent(redirectUri);
  if (!isWebAddress(url)) throw new ApiError('DRIVE_CONNECT_FAILED', 0);
  tabStorage.setJson(DRIVE_PENDING_KEY, { state, redirectUri });
  location.assign(url);
}

/** An answer counts only for the consent that this tab asked for, or a crafted link could attach a stranger's Drive. */
function takeAnswer(params: URLSearchParams): DriveConnectRequest | null {
  const pending = tabStorage.getJson(DRIVE_PENDING_KEY);
  tabStorage.remove(DRIVE_PENDING_KEY);
  const code = params.get('driveCode');
  const state = params.get('driveState');
  if (params.has('driveError') || !code || !state || !isRecord(pending)) return null;
  return pending.state === state && typeof pending.redirectUri === 'string'
    ? { code, state, redirectUri: pending.redirectUri }
    : null;
}

/** Completes or refuses the connection when the page is opened with Google's answer. */
export function useDriveReturn(): void {
  const t = useT();
  const { isOwner } = useCurrentStaffRights();
  const [params, setParams] = useSearchParams();
  const connecting = usePosting((answer: DriveConnectRequest) => connectDrive(answer).finally(refreshBackups), {
    success: t('backup.drive.connectedToast'),
  });
  const handled = useRef(false);

  const finish = useEffectEvent(() => {
    if (handled.current || !(params.has('driveCode') || params.has('driveError'))) return;
    handled.current = true;
    const answer = takeAnswer(params);
    setParams({}, { replace: true });
    if (answer && isOwner) void connecting.run(answer);
    else showToast(t('backup.drive.notDone'), 'error');
  });
  useEffect(() => finish(), []);
}
