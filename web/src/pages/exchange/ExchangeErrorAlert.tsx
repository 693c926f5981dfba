import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { exchangeErrorText } from './exchangeError.ts';

export function ExchangeErrorAlert({ error, onRetry }: { error: unknown; onRetry?: () => unknown }) {
  return <ErrorAlert error={error} onRetry={onRetry} errorText={exchangeErrorText} />;
}
