/*
 * Lists supplier schemes as cards, with filters for supplier and status, and lets the user add a
 * scheme or close and reopen one. The filter is part of the list's query key, so another choice
 * asks for another list. Socket events and the close or reopen action name the scheme queries to
 * refresh, which keeps the cards in step with changes made here or elsewhere. The chosen supplier
 * is also handed to the add dialog as its starting supplier.
 */
import type { SupplierScheme } from '@mirvo/domain/api/supplierSchemes.ts';
import { SCHEME_STATUSES } from '@mirvo/domain/purchasing.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { StartButton } from '../documents/links.tsx';
import { NoCostAccess, PurchasingTabs } from '../documents/PurchasingTabs.tsx';
import { SupplierFilter } from '../entry/fields.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { closeScheme, refreshSchemes, reopenScheme, schemesQuery } from './api.ts';
import { SchemeCard } from './SchemeCard.tsx';
import { SupplierSchemeDialog } from './SupplierSchemeDialog.tsx';

/**
 * Query keys match by prefix, so this one covers the lists for all combinations of supplier and
 * status.
 */
const SCHEMES = [['supplier-schemes']];

/**
 * Without the right to see cost Schemes is not mounted, so its query and its socket subscription
 * do not start either.
 */
export function SupplierSchemesPage() {
  const t = useT();
  return useCanSeeCost() ? <Schemes /> : <NoCostAccess title={t('purchases.schemes.title')} />;
}

function Schemes() {
  const t = useT();
  const [params] = useSearchParams();
  // A link with a supplier parameter, such as the schemes figure on a supplier's page, opens the
  // list for that supplier. Schemes that are not ACTIVE appear once the status filter is changed.
  const filter = useForm<{ supplierId: string; status: SupplierScheme['status'] | '' }>({
    supplierId: params.get('supplier') ?? '',
    status: 'ACTIVE',
  });
  const { supplierId, status } = filter.values;
  // An empty choice stands for all and becomes undefined. The query key's hash leaves undefined
  // fields out, so with no status chosen this shares its cache entry with a query that names just
  // the supplier.
  const list = useQuery(schemesQuery({ supplierId: supplierId || undefined, status: status || undefined }));
  const [adding, setAdding] = useState(false);
  // One action for both directions: an ACTIVE scheme is closed, and one with any other status is
  // reopened. Its error shows above the list, unless the list has an error of its own.
  const toggle = usePosting(
    (scheme: SupplierScheme) => (scheme.status === 'ACTIVE' ? closeScheme(scheme.id) : reopenScheme(scheme.id)),
    { inline: true, refresh: refreshSchemes },
  );
  // Purchase events belong here too, because each view carries the scheme's progress and not just
  // its terms.
  useInvalidateOnSocketEvents({
    'supplierScheme.changed': SCHEMES,
    'purchase.created': SCHEMES,
    'purchase.returned': SCHEMES,
    'purchase.cancelled': SCHEMES,
  });
  const add = (
    <StartButton adds to={() => setAdding(true)}>
      {t('purchases.schemes.new')}
    </StartButton>
  );

  return (
    <>
      <PageHeader title={t('purchases.schemes.title')} subtitle={t('purchases.schemes.sub')} actions={add} />
      <PurchasingTabs current="/suppliers/schemes" />
      <FilterBar>
        <SupplierFilter {...filter.field('supplierId')} />
        <OptionSelect
          label={t('common.status')}
          options={withEmpty(
            t('common.all'),
            toOptions(SCHEME_STATUSES, (one) => t(`purchases.schemes.status.${one}`)),
          )}
          {...filter.field('status')}
        />
      </FilterBar>
      {!list.error && <ErrorAlert error={toggle.error} onRetry={list.refetch} />}
      <Loaded query={list}>
        {(views) =>
          views.length === 0 ? (
            <Card>
              <EmptyState title={t('purchases.schemes.empty')} sub={t('purchases.schemes.emptyHelp')} action={add} />
            </Card>
          ) : (
            <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr', md: '1fr 1fr' }, columnGap: 2 }}>
              {views.map((view) => (
                <SchemeCard key={view.scheme.id} view={view} onToggle={() => toggle.run(view.scheme)} />
              ))}
            </Box>
          )
        }
      </Loaded>
      {adding && <SupplierSchemeDialog supplierId={supplierId} onClose={() => setAdding(false)} />}
    </>
  );
}
