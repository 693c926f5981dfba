/*
 * Draws a link to the offline bills whose text and colour follow the shared offline state. Being
 * offline outranks a running sync in the text, and that outranks the entries needing review.
 */
import CloudOff from '@mui/icons-material/CloudOffOutlined';
import CloudSyncOutlined from '@mui/icons-material/CloudSyncOutlined';
import Chip from '@mui/material/Chip';
import { Link } from 'react-router';
import { useLanguage, useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { TONE_COLOURS } from '#ui/tones.ts';
import { useOfflineState } from './offlineState.ts';

const ON_APP_BAR = { bg: 'rgba(255, 255, 255, 0.2)', fg: 'common.white' };

/** Tells from the app bar that the server is out of reach or that bills wait. Absent while all is well. */
export function OfflineChip() {
  const t = useT();
  const language = useLanguage();
  const online = useOfflineState((state) => state.online);
  const syncing = useOfflineState((state) => state.syncing);
  const waiting = useOfflineState(({ outbox }) => outbox.length);
  // Everything but PENDING counts, so a BOOKED entry does too.
  const failed = useOfflineState(({ outbox }) => outbox.filter((entry) => entry.status !== 'PENDING').length);
  // Offline, the chip shows even with an empty outbox.
  if (online && waiting === 0) return null;

  // Syncing has no say here: with 2 failed entries the text tells of the sync, yet the colour is
  // already the warning.
  const { bg, fg } = !online || failed > 0 ? TONE_COLOURS.warning : ON_APP_BAR;

  function label(): string {
    if (!online) return joinParts(t('offline.offline'), waiting > 0 && String(waiting));
    if (syncing) return t('common.syncing');
    // With 5 entries, 2 of them failed, this gives the 2, not the 5.
    return failed > 0 ? t('offline.needsReview', { count: failed }) : t('offline.waiting', { count: waiting });
  }

  return (
    <Chip
      component={Link}
      to="/offline-bills"
      clickable
      lang={language}
      label={label()}
      icon={online ? <CloudSyncOutlined color="inherit" /> : <CloudOff color="inherit" />}
      sx={{ minWidth: 0, fontWeight: 700, color: fg, '&, &:hover, &.Mui-focusVisible': { bgcolor: bg } }}
    />
  );
}
