import { tabStorage } from './storage.ts';

/** Stands in the tab's storage while the owner is away on Google's consent page. */
export const DRIVE_PENDING_KEY = 'mirvo.drive.pending';

/**
 * Google sends the owner back with its answer in the query string, which the hash router never sees. Called before
 * the router first reads the address, this hands the answer to the backup page.
 */
export function handleStartupReturn(): void {
  const answer = new URLSearchParams(location.search);
  if (!(answer.has('code') || answer.has('error')) || tabStorage.get(DRIVE_PENDING_KEY) === null) return;
  const driveCode = answer.get('code');
  const driveState = answer.get('state');
  const params = new URLSearchParams(driveCode && driveState ? { driveCode, driveState } : { driveError: '1' });
  history.replaceState(null, '', `./#/backup?${params}`);
}
