/*
 * Catches what its children throw while rendering and picks one of two screens. A network error
 * gets an alert that goes away by itself when the connection returns, while anything else gets a
 * card that offers a reload of the page. Clearing the failure mounts the children anew, without
 * their former state.
 */
import RefreshIcon from '@mui/icons-material/Refresh';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { Component, type ReactNode, useEffect, useEffectEvent } from 'react';
import { isNetworkError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { forgetFailedScripts } from '#platform/scriptPart.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';

function CrashCard() {
  const t = useT();
  return (
    <Box sx={{ minHeight: '50vh', display: 'grid', placeItems: 'center', p: 2 }}>
      <Card role="alert" sx={{ maxWidth: 420, p: 3, textAlign: 'center' }}>
        <Typography variant="h6" component="h1">
          {t('common.crashTitle')}
        </Typography>
        <Typography color="textSecondary" sx={{ mt: 1, mb: 2.5 }}>
          {t('common.crashBody')}
        </Typography>
        <Button variant="contained" startIcon={<RefreshIcon />} onClick={() => location.reload()}>
          {t('common.reload')}
        </Button>
      </Card>
    </Box>
  );
}

/** What it takes to show this screen could not be fetched. It is fetched again as soon as the server is back. */
function LostConnection({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  // Lets the subscription below be made once and still call the newest onRetry, which the boundary
  // creates again at each render.
  const retry = useEffectEvent(onRetry);
  // Without this the store might still say online, and there would be no change from offline to
  // online to wait for.
  useEffect(() => offlineState.getState().set({ online: false }), []);
  useEffect(() => offlineState.subscribe((now, before) => now.online && !before.online && retry()), []);
  return <ErrorAlert error={error} onRetry={onRetry} />;
}

interface State {
  /**
   * The thrown value is wrapped because code can throw null or undefined too: { error: undefined }
   * still counts as a failure, and only a bare null means there is none.
   */
  failure: { error: unknown } | null;
}

export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { failure: null };

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(): void {
    // React calls this in the commit that shows the failure, so it has run before a retry can draw
    // the children again.
    forgetFailedScripts();
  }

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    if (!isNetworkError(failure.error)) return <CrashCard />;
    return <LostConnection error={failure.error} onRetry={() => this.setState({ failure: null })} />;
  }
}
