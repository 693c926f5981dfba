/*
 * Gives the customer panels one shared way to show missing rights, errors, loading, an empty list,
 * the rows and an action beneath them.
 */
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Hint } from '#ui/Hint.tsx';

interface Props {
  allowed: boolean;
  query: { isLoading: boolean; error: unknown };
  action?: ReactNode;
  /** The `ListRow`s; missing until they have been read. */
  children: ReactNode[] | undefined;
}

/**
 * Undefined children and an empty array mean different things. While loading or after a failed
 * first read, children are undefined and nothing claims the list is empty; only a real [] brings
 * up the 'none' hint. Without the right, neither rows nor action are shown.
 */
export function CustomerPanelFrame({ allowed, query, action, children }: Props) {
  const t = useT();
  if (!allowed) return <Hint>{t('crm.cust.noAccess')}</Hint>;
  return (
    <>
      <ErrorAlert error={query.error} />
      {query.isLoading && <Hint>{t('common.loading')}</Hint>}
      {children?.length === 0 ? <Hint>{t('crm.cust.none')}</Hint> : <Box sx={{ mx: -2 }}>{children}</Box>}
      {action && <Box sx={{ mt: 1.5 }}>{action}</Box>}
    </>
  );
}
