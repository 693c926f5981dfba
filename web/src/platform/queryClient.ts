import { QueryClient } from '@tanstack/react-query';
import { ApiError } from './apiError.ts';

const MAX_RETRIES = 2;

const isFinalAnswer = (error: unknown) => error instanceof ApiError && (error.status === 403 || error.status === 404);

// The network mode is "always" because a shop's server is often on the same computer or Wi-Fi: when the browser
// believes it is offline, a request must still be tried, and fail with a message instead of waiting unseen.
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      retry: (retries, error) => retries < MAX_RETRIES && !isFinalAnswer(error),
      refetchOnWindowFocus: false,
      refetchOnReconnect: true,
      networkMode: 'always',
    },
    mutations: { networkMode: 'always' },
  },
});
