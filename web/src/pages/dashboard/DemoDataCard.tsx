/*
 * Offers to fill the shop with demo data or to clear it again, as far as the server's status
 * allows. Seeding may go on after the request returns, so the status query polls while it reports
 * RUNNING. When that ends, every cached query is invalidated and the offline copy renewed.
 */
import AutoAwesomeOutlinedIcon from '@mui/icons-material/AutoAwesomeOutlined';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { refreshOfflineData } from '#topics/offline/snapshots.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { clearDemoData, demoStatusQuery, seedDemoData } from './api.ts';
import { Banner } from './Banner.tsx';

/** The empty key begins every key. */
const EVERYTHING = [[]];

/** The whole catalogue has changed, so the device's copy cannot wait for its next turn. */
const renewOfflineCopy = () => refreshOfflineData().catch(() => undefined);

export function DemoDataCard() {
  const t = useT();
  const queryClient = useQueryClient();
  const { data: demo, refetch } = useQuery(demoStatusQuery);
  const [confirming, setConfirming] = useState(false);
  // The status is fetched again whether the request succeeds or fails, because that answer starts
  // the polling and decides which buttons remain. A failed offline renewal is swallowed earlier in
  // the chain, so it does not make a good seeding look failed.
  const seed = usePosting(() => seedDemoData().then(renewOfflineCopy).finally(refetch), {
    inline: true,
    refresh: EVERYTHING,
  });

  const running = demo?.status === 'RUNNING';
  // Remembers the previous status so that the effect acts only on the change from running to not
  // running. A page opened after the work has ended sees no such change and refreshes nothing.
  const wasRunning = useRef(running);
  useEffect(() => {
    if (wasRunning.current && !running) void queryClient.invalidateQueries().then(renewOfflineCopy);
    wasRunning.current = running;
  }, [running, queryClient]);

  if (!demo) return null;
  const busy = running || seed.busy;
  const failed = demo.status === 'FAILED';
  const mayTry = demo.canSeed && !demo.seeded;
  const mayClear = demo.isDemo && demo.canClear && demo.seeded;
  const failure = <ErrorAlert error={seed.error} />;
  // With nothing to offer or report, the banner goes but an error from the last seeding attempt
  // still shows.
  if (!busy && !failed && !mayTry && !mayClear) return failure;
  // The order matters: work in progress hides an earlier failure, and a failure comes before the
  // ordinary texts. One needs seeded data and the other its absence, so the two buttons never
  // stand together.
  const text = busy ? 'running' : failed ? 'failed' : mayClear ? 'clearBody' : 'tryBody';

  return (
    <>
      <Banner
        inviting={!mayClear}
        icon={AutoAwesomeOutlinedIcon}
        title={t(mayClear ? 'dashboard.demo.clearTitle' : 'dashboard.demo.tryTitle')}
        actions={
          !busy && (
            <>
              {mayTry && (
                <Button variant="contained" onClick={() => void seed.run()}>
                  {t('dashboard.demo.tryButton')}
                </Button>
              )}
              {mayClear && (
                <Button variant="outlined" color="error" onClick={() => setConfirming(true)}>
                  {t('dashboard.demo.clearButton')}
                </Button>
              )}
            </>
          )
        }
      >
        {t(`dashboard.demo.${text}`)}
        {busy && <LinearProgress aria-label={t('common.loading')} sx={{ mt: 1, borderRadius: 1 }} />}
      </Banner>
      {failure}
      <ConfirmDialog
        danger
        open={confirming}
        title={t('dashboard.demo.clearConfirmTitle')}
        body={t('dashboard.demo.clearConfirmBody')}
        confirmLabel={t('dashboard.demo.clearButton')}
        onConfirm={() => clearDemoData().then(renewOfflineCopy)}
        refresh={EVERYTHING}
        onClose={() => setConfirming(false)}
      />
    </>
  );
}
