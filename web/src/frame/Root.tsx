import CssBaseline from '@mui/material/CssBaseline';
import { ThemeProvider } from '@mui/material/styles';
import { QueryClientProvider } from '@tanstack/react-query';
import { queryClient } from '#platform/queryClient.ts';
import { APP_THEME } from '#ui/theme.ts';
import { ToastProvider } from '#ui/ToastProvider.tsx';
import { ApprovalProvider } from './approval/ApprovalProvider.tsx';
import { AuthGate } from './AuthGate.tsx';

export function Root() {
  return (
    <ThemeProvider theme={APP_THEME}>
      <CssBaseline />
      <QueryClientProvider client={queryClient}>
        <ToastProvider>
          <ApprovalProvider>
            <AuthGate />
          </ApprovalProvider>
        </ToastProvider>
      </QueryClientProvider>
    </ThemeProvider>
  );
}
