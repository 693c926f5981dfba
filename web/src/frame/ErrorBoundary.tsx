import RefreshIcon from '@mui/icons-material/Refresh';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { Component, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';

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

interface Props {
  /** A change of this gives the children another try. */
  resetKey?: string;
  children: ReactNode;
}

interface State {
  failed: boolean;
  resetKey: string | undefined;
}

export class ErrorBoundary extends Component<Props, State> {
  override state: State = { failed: false, resetKey: this.props.resetKey };

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  static getDerivedStateFromProps({ resetKey }: Props, state: State): State | null {
    return resetKey === state.resetKey ? null : { failed: false, resetKey };
  }

  override render() {
    return this.state.failed ? <CrashCard /> : this.props.children;
  }
}
