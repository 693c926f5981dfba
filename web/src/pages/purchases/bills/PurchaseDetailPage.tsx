/*
 * Shows one purchase and lets staff print labels, update prices, start a return or cancel it. The
 * outer component loads the view and keeps it in the query cache; the inner one draws it and holds
 * the state of the cancel dialog. Actions that change the purchase hand back a whole new view,
 * which is written to the cache under the same key and so redraws the page without another fetch.
 */
import type { PurchaseDetailView } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import AlertTitle from '@mui/material/AlertTitle';
import Button from '@mui/material/Button';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { LinkAlert } from '#ui/LinkAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StartButton } from '../documents/links.tsx';
import { refreshPurchasing, useCanSeeCost } from '../purchasing.ts';
import { cancelPurchase, purchaseQuery } from './api.ts';
import { BillMoneyCards, PriceCheckCard, ReceivedPairsCard, ReturnsCard, SupplierBillCard } from './PurchaseCards.tsx';
import { PrintLabelsButton } from './PurchaseLabelsDialog.tsx';
import { UpdatePricesButton } from './PurchasePriceUpdateDialog.tsx';

export function PurchaseDetailPage() {
  const t = useT();
  // This one query object supplies the key for loading, for invalidation and for the cache write
  // below, so the three cannot drift apart.
  const query = purchaseQuery(useRouteId());
  const view = useQuery(query);
  const queryClient = useQueryClient();
  // Cancellations and returns announced over the socket mark this purchase stale, so an open page
  // follows changes made elsewhere.
  useInvalidateOnSocketEvents({ 'purchase.cancelled': [query.queryKey], 'purchase.returned': [query.queryKey] });
  // The key remounts the detail when another purchase is loaded. Without it an open cancel dialog
  // or a list of sold sizes would carry over to the next purchase.
  return (
    <Loaded query={view} errorHeader={<PageHeader title={t('purchases.detail.title')} back="/purchases" />}>
      {(loaded) => (
        <PurchaseDetail
          key={loaded.purchase.id}
          view={loaded}
          onChange={(changed) => queryClient.setQueryData(query.queryKey, changed)}
        />
      )}
    </Loaded>
  );
}

interface Props {
  view: PurchaseDetailView;
  /**
   * Takes the complete view after a change, not a patch, since it replaces the cached one.
   */
  onChange: (view: PurchaseDetailView) => void;
}

function PurchaseDetail({ view, onChange }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [cancelling, setCancelling] = useState(false);
  // Null until a cancellation is refused because pairs were sold.
  const [soldSizes, setSoldSizes] = useState<SoldSize[] | null>(null);
  const { purchase } = view;
  const { id, number, pairs, consignment } = purchase;
  // Any status other than CANCELLED counts as active here.
  const active = purchase.status !== 'CANCELLED';
  // With a null total the paid sum is taken as 0, so the cancel dialog does not mention money
  // already paid.
  const paid = purchase.total == null ? 0 : sumPayments(purchase.payments ?? []);

  /** Sold pairs are listed on the page, where they can be read at leisure; other refusals stay in the dialog. */
  async function cancel(reason: string) {
    try {
      // A successful cancellation updates the page first, then clears the warning that an earlier
      // refused attempt may have left.
      onChange(await cancelPurchase(id, reason));
      setSoldSizes(null);
    } catch (error) {
      // Gives false for any other error, or undefined if the details are missing. Neither is an
      // array, so the error is thrown on to the dialog. When sizes are found the function returns
      // normally, and the dialog sees onConfirm resolve just as after a success.
      const sizes = isApiErrorCode(error, 'PURCHASE_STOCK_SOLD') && error.details?.sizes;
      if (!Array.isArray(sizes)) throw error;
      setSoldSizes(sizes);
    }
  }

  // The return button needs pairs that are still left to return: with 12 bought and 5 returned it
  // shows, with 12 of 12 it goes. Consignment purchases do not get it. Updating prices and
  // cancelling both need the edit right on purchases.
  const actions = (
    <>
      <PrintLabelsButton purchaseId={id} />
      {can('purchases', 'edit') && <UpdatePricesButton view={view} onSaved={onChange} />}
      {!consignment && purchase.returnedPairs < pairs && (
        <StartButton variant="outlined" to={path`/purchases/returns/new?purchase=${id}`}>
          {t('purchases.returns.button')}
        </StartButton>
      )}
      {can('purchases', 'edit') && (
        <Button variant="outlined" color="error" onClick={() => setCancelling(true)}>
          {t('purchases.detail.cancel')}
        </Button>
      )}
    </>
  );

  // A cancelled purchase loses its actions and the price check and shows the reason instead, while
  // its bill, pairs and returns stay readable.
  return (
    <>
      <PageHeader
        back="/purchases"
        title={number}
        subtitle={joinParts(purchase.supplierName, formatDate(purchase.date))}
        actions={active && actions}
      />
      {!active && (
        <Alert severity="error" sx={{ mb: 2 }}>
          {t('purchases.detail.cancelled', { reason: purchase.cancelReason })}
        </Alert>
      )}
      {consignment && <ConsignmentNote supplierId={purchase.supplierId} />}
      {soldSizes && <SoldPairsWarning sizes={soldSizes} onClose={() => setSoldSizes(null)} />}
      <DetailColumns
        aside={
          <>
            <SupplierBillCard view={view} />
            <BillMoneyCards view={view} />
          </>
        }
      >
        <ReceivedPairsCard view={view} />
        <ReturnsCard returns={view.returns} />
        {active && <PriceCheckCard pricing={view.pricing ?? []} />}
      </DetailColumns>
      <ConfirmDialog
        open={cancelling}
        danger
        requireReason
        title={t('purchases.detail.cancelTitle', { number })}
        body={
          <>
            {t('purchases.detail.cancelBody')}
            {paid > 0 && <div>{t('purchases.detail.cancelPaid', { amount: formatRupees(paid) })}</div>}
          </>
        }
        confirmLabel={t('purchases.detail.cancel')}
        onConfirm={cancel}
        refresh={refreshPurchasing}
        onClose={() => setCancelling(false)}
      />
    </>
  );
}

function ConsignmentNote({ supplierId }: { supplierId: string }) {
  const text = useT()('purchases.detail.consignment');
  // The condition is a hook call, so it has to stay outside any branch. Viewers without the cost
  // right get the same text without the link to the consignment page.
  return useCanSeeCost() ? (
    <LinkAlert severity="info" to={path`/suppliers/consignment?supplier=${supplierId}`}>
      {text}
    </LinkAlert>
  ) : (
    <Alert severity="info" sx={{ mb: 2 }}>
      {text}
    </Alert>
  );
}

/**
 * The shape expected in the details of the refusal. Only the outer array is checked at run time,
 * so these names must match what the API sends.
 */
interface SoldSize {
  articleNo: string;
  colour: string;
  size: string;
  inStock: number;
  needed: number;
}

/**
 * What remains after taking out the two counts identifies the pair and is passed to describePair.
 * The index is enough as a key because the lines hold no state of their own.
 */
function SoldPairsWarning({ sizes, onClose }: { sizes: readonly SoldSize[]; onClose: () => void }) {
  const t = useT();
  return (
    <Alert severity="warning" closeText={t('common.close')} onClose={onClose} sx={{ mb: 2 }}>
      <AlertTitle>{t('purchases.detail.soldTitle')}</AlertTitle>
      {sizes.map(({ inStock, needed, ...pair }, index) => (
        <div key={index}>
          {describePair(pair)}: {t('purchases.detail.soldLine', { inStock, needed })}
        </div>
      ))}
    </Alert>
  );
}
