/*
 * Wraps AuthGate in the providers that the application draws on. Their order counts, because a
 * component reaches only those above it: ApprovalProvider draws its dialog itself, and that needs
 * the theme and the query client.
 */
import GlobalStyles from '@mui/material/GlobalStyles';
import { ThemeProvider } from '@mui/material/styles';
import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryClient } from '#platform/queryClient.ts';
import { APP_THEME, PAGE_STYLES } from '#ui/theme.ts';
import { ToastProvider } from '#ui/ToastProvider.tsx';
import { ApprovalProvider } from './approval/ApprovalProvider.tsx';
import { AuthGate } from './AuthGate.tsx';

export function Root({ onDrawn }: { onDrawn: () => void }) {
  // Runs after the first commit, and again whenever the caller passes a different function.
  useEffect(() => onDrawn(), [onDrawn]);
  return (
    <ThemeProvider theme={APP_THEME}>
      <GlobalStyles styles={PAGE_STYLES} />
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
