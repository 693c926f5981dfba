/*
 * Shows one supplier: its figures, its stored details, and tabs for the ledger, dues and
 * documents. The supplier comes from the ledger account if that has loaded, and otherwise from the
 * list of suppliers. SupplierDetail then keeps which tab and which dialog is open, and starts with
 * the payment dialog when the address asks for it. The balance, the pay button and the money tabs
 * depend on the right to see cost.
 */
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import Button from '@mui/material/Button';
import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { purchaseSuppliersQuery, type SupplierAccount } from '#topics/suppliers/api.ts';
import { SupplierDialog } from '#topics/suppliers/SupplierDialog.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { StartButton } from '../documents/links.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { PaySupplierDialog, SupplierOpeningDialog } from './accountDialogs.tsx';
import { DuesTab, LedgerTable } from './accountTabs.tsx';
import { supplierLedgerQuery, type SupplierStatement } from './api.ts';
import { OrdersTab, PurchasesTab, ReturnsTab } from './documentTabs.tsx';
import { SupplierFigures } from './SupplierFigures.tsx';
import { brandNamesOf } from './supplierList.ts';

/**
 * Offered ahead of the document tabs, and just to staff who may see cost.
 */
const MONEY_TABS = ['ledger', 'dues'] as const;
const DOCUMENT_TABS = ['purchases', 'returns', 'orders'] as const;
/**
 * Taken from both arrays, so a tab added to either joins the type. It also needs a label message
 * and a panel in SupplierDetail.
 */
type Tab = (typeof MONEY_TABS | typeof DOCUMENT_TABS)[number];

export function SupplierDetailPage() {
  const t = useT();
  const id = useRouteId();
  // Loaded whatever the rights are: it is where the supplier comes from for staff without cost
  // access, and what the page falls back on if the ledger fails.
  const list = useQuery(purchaseSuppliersQuery);
  // A disabled query is pending but not loading, so for staff without cost access the page does
  // not wait for a ledger that will not come.
  const account = useQuery({ ...supplierLedgerQuery(id), enabled: useCanSeeCost() });
  // Keys match by prefix, so queries with longer keys that begin with these words are refreshed as
  // well.
  const purchasesChanged = [['suppliers'], ['purchases']];
  useInvalidateOnSocketEvents({
    'purchase.created': purchasesChanged,
    'purchase.cancelled': purchasesChanged,
    'purchase.returned': [...purchasesChanged, ['purchase-returns']],
  });

  // The account wins over the list entry. If the ledger could not be loaded, the page still opens
  // from the list, and the account query is passed on for the ledger tab to deal with.
  const entry = account.data ?? list.data?.find(({ supplier }) => supplier.id === id);
  // The first load of the ledger is waited for even when the list already has the supplier. A
  // supplier found in neither is not given up while the list is being fetched, since a cached list
  // may be older than a supplier just added.
  if (account.isLoading || (!entry && list.isFetching)) return <LoadingBlock />;
  if (entry) return <SupplierDetail entry={entry} account={account} />;
  // Neither source has the supplier. An error from a query is shown first, the ledger's before the
  // list's; without one the id is simply unknown, so a 404 is shown.
  return (
    <>
      <PageHeader title={t('purchases.suppliers.one')} back="/suppliers" />
      <ErrorAlert error={account.error ?? list.error ?? new ApiError('NOT_FOUND', 404)} />
    </>
  );
}

/** A bill's page asks for the payment dialog with `?pay=1`. That holds once, so Back does not open it again. */
function usePayRequest(): boolean {
  const [params, setParams] = useSearchParams();
  const asked = Boolean(params.get('pay'));
  useEffect(() => {
    // This clears all the parameters of the address, not just pay.
    if (asked) setParams({}, { replace: true });
  }, [asked, setParams]);
  // True only until the address is cleared, so the caller has to take it into its own state on the
  // first render.
  return asked;
}

function SupplierDetail({
  entry: { supplier, balance },
  account,
}: {
  /**
   * The balance can be null, and the payment dialog then gets 0.
   */
  entry: SupplierAccount;
  account: UseQueryResult<SupplierStatement>;
}) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const seeCost = special('seeCost');
  const askedToPay = usePayRequest();
  // The starting value counts on the first render alone, so the dialog stays open after askedToPay
  // turns false. The address is not enough by itself: the user must also see cost and have the
  // right to create purchases.
  const [dialog, setDialog] = useState<'pay' | 'edit' | 'opening' | null>(
    askedToPay && seeCost && can('purchases', 'create') ? 'pay' : null,
  );
  // Staff without cost access start on purchases, since the ledger is not among their tabs.
  const [tab, setTab] = useState<Tab>(seeCost ? 'ledger' : 'purchases');
  const { id } = supplier;
  const close = () => setDialog(null);

  // The opening balance needs the account's data for its button and its dialog alike, so neither
  // appears without a loaded ledger.
  return (
    <>
      <PageHeader
        back="/suppliers"
        title={supplier.name}
        subtitle={joinParts(supplier.city, supplier.phone)}
        actions={
          <>
            {seeCost && <StartButton to={() => setDialog('pay')}>{t('purchases.suppliers.pay')}</StartButton>}
            <StartButton variant="outlined" to={path`/purchases/new?supplier=${id}`}>
              {t('purchases.new')}
            </StartButton>
            <StartButton variant="outlined" to={path`/purchase-orders/new?supplier=${id}`}>
              {t('purchases.orders.new')}
            </StartButton>
            <StartButton variant="outlined" to={() => setDialog('edit')}>
              {t('common.edit')}
            </StartButton>
          </>
        }
      />
      <SupplierFigures supplierId={id} balance={seeCost ? balance : null} onShowDues={() => setTab('dues')} />
      <SectionCard>
        <SupplierFacts supplier={supplier} />
        {account.data && can('purchases', 'edit') && (
          <Button size="small" onClick={() => setDialog('opening')} sx={{ mt: 1, mb: -1, ml: -0.5 }}>
            {t('purchases.suppliers.setOpening')}
          </Button>
        )}
      </SectionCard>
      <TabBar
        value={tab}
        onChange={setTab}
        options={toOptions([...(seeCost ? MONEY_TABS : []), ...DOCUMENT_TABS], (one) =>
          t(`purchases.suppliers.tabs.${one}`),
        )}
      />
      {tab === 'ledger' && <Loaded query={account}>{({ entries }) => <LedgerTable entries={entries} />}</Loaded>}
      {tab === 'dues' && <DuesTab supplierId={id} />}
      {tab === 'purchases' && <PurchasesTab supplierId={id} />}
      {tab === 'returns' && <ReturnsTab supplierId={id} />}
      {tab === 'orders' && <OrdersTab supplierId={id} />}
      {dialog === 'pay' && <PaySupplierDialog supplier={supplier} balance={balance ?? 0} onClose={close} />}
      {dialog === 'edit' && <SupplierDialog supplier={supplier} onClose={close} />}
      {dialog === 'opening' && account.data && <SupplierOpeningDialog account={account.data} onClose={close} />}
    </>
  );
}

/**
 * Optional facts give a falsy entry in place of a row when they are blank. GST type and credit
 * days keep their row in every case, and credit days of zero have null as their value, not a text
 * of 0 days.
 */
function SupplierFacts({ supplier }: { supplier: Supplier }) {
  const t = useT();
  const { gstin, gstType, stateCode, address, creditDays, notes } = supplier;
  // A missing or unknown code finds no state, and its row is then left out.
  const state = INDIAN_STATES.find(({ code }) => code === stateCode);
  const brands = brandNamesOf(supplier, useLookupMasters());
  return (
    <DefinitionList
      rows={[
        gstin && [t('purchases.suppliers.gstin'), gstin],
        [t('purchases.suppliers.gstType'), t(`purchases.suppliers.gstTypes.${gstType}`)],
        state && [t('purchases.suppliers.state'), state.label],
        address && [t('common.address'), address],
        [t('purchases.suppliers.creditDays'), creditDays ? t('stock.detail.days', { count: creditDays }) : null],
        brands && [t('purchases.suppliers.brands'), brands],
        notes && [t('common.notes'), notes],
      ]}
    />
  );
}
