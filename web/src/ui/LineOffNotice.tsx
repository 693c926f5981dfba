import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { EmptyState } from './EmptyState.tsx';

/** What a screen shows in place of its content while its business line is switched off. */
export function LineOffNotice({ title, sub }: { title: ReactNode; sub?: ReactNode }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const openSettings = can('settings') && (
    <Button variant="contained" component={Link} to="/settings?tab=lines">
      {t('crm.openSettings')}
    </Button>
  );
  return <EmptyState title={title} sub={sub} action={openSettings} />;
}
