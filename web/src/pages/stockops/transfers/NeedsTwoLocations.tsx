/*
 * Shows its children once the shop has more than one location, since a transfer needs a source and
 * a different destination. Otherwise it explains this, with a link to the location settings for
 * staff who may edit them.
 */
import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';

export function NeedsTwoLocations({ children }: { children: ReactNode }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const { loaded, locations, error, refetch } = useLookupMasters();
  // While the masters load, this falls through to the branch below. There `loaded || undefined`
  // keeps the data undefined, so the one-location message waits until the list is really known.
  if (locations.length > 1) return children;
  return (
    <>
      <PageHeader title={t('stockops.transfer.title')} />
      <Loaded query={{ data: loaded || undefined, error, refetch }}>
        {() => (
          <EmptyState
            title={t('stockops.transfer.oneLocation')}
            sub={t('stockops.transfer.oneLocationHelp')}
            action={
              can('settings', 'edit') && (
                <Button variant="contained" component={Link} to="/settings/masters?tab=locations">
                  {t('stockops.transfer.addLocation')}
                </Button>
              )
            }
          />
        )}
      </Loaded>
    </>
  );
}
