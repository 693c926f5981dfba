/*
 * Offers the actions on one sales order: dispatch it into a bill, print its pick list or the order
 * itself, and cancel it. Dispatching opens a dialog that picks pairs by size and takes transport
 * details, then posts both. The resulting invoice id goes back up through `onBilled` and opens the
 * dialog for the saved bill. One helper shapes the order lines for both the billing check and the
 * picker, so the two work from the same quantities.
 */
import type { TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';
import type { OrderView, PickRequest } from '@mirvo/domain/api/wholesale/documents.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import Button from '@mui/material/Button';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { Hint } from '#ui/Hint.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleBillSavedDialog } from '../bills/WholesaleBillSavedDialog.tsx';
import { CancelButton } from '../kit/CancelButton.tsx';
import { Heading } from '../kit/text.tsx';
import { compactFields } from '../kit/transport.ts';
import { TransportForm } from '../kit/TransportForm.tsx';
import { printPickList, printSalesOrder } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';
import { PickQuantitiesDialog } from './PickQuantitiesDialog.tsx';
import { useMayBill } from './useMayBill.ts';

/**
 * The caller decides whether the order is open. That gates dispatching and cancelling, while both
 * print buttons stay for a closed order.
 */
export function OrderActions({ view, open }: { view: OrderView; open: boolean }) {
  const t = useT();
  const mayBill = useMayBill(view.order.customerId, pickLinesOf(view));
  const queryClient = useQueryClient();
  // Until the shop has loaded, `onPrint` is undefined on both print buttons. Each print fetches
  // its data when asked: the pick list straight from the API, the order through the query client.
  const shop = useCurrentShop().data;
  const [dispatching, setDispatching] = useState(false);
  // Lives here and not in the dispatch dialog, because the saved-bill dialog must remain after
  // that one has closed.
  const [savedId, setSavedId] = useState<string | null>(null);
  const { id, number } = view.order;
  return (
    <>
      {open && mayBill && (
        <Button
          variant="contained"
          startIcon={<LocalShippingOutlinedIcon />}
          disabled={view.totals.canDispatch <= 0}
          onClick={() => setDispatching(true)}
        >
          {t('wholesale.order.dispatch')}
        </Button>
      )}
      <WholesalePrintButton
        label={t('wholesale.order.pickList')}
        onPrint={shop && (async (paper) => printPickList(await wholesaleApi.pickList(id), shop, paper))}
      />
      <WholesalePrintButton
        variant="text"
        label={t('wholesale.order.print')}
        onPrint={
          shop &&
          (async (paper) => printSalesOrder(await queryClient.fetchQuery(wholesaleQueries.order(id)), shop, paper))
        }
      />
      {open && <CancelButton of="order" number={number} onCancel={(reason) => wholesaleApi.orderCancel(id, reason)} />}

      {dispatching && <DispatchDialog view={view} onBilled={setSavedId} onClose={() => setDispatching(false)} />}
      {savedId && <WholesaleBillSavedDialog invoiceId={savedId} onClose={() => setSavedId(null)} />}
    </>
  );
}

/**
 * Pending pairs set the limit, and available stock is passed along only as a hint. With 12 pending
 * and 5 available, `max` is 12 and `hint` is 5.
 */
const pickLinesOf = ({ lines }: OrderView) =>
  lines.map((line) => ({ ...line, max: line.pending, hint: line.available }));

interface DispatchProps {
  view: OrderView;
  onBilled: (invoiceId: string) => void;
  onClose: () => void;
}

/**
 * Mounted for one dispatch at a time, so transport typed in an abandoned dialog isn't carried into
 * the next.
 */
function DispatchDialog({ view, onBilled, onClose }: DispatchProps) {
  const t = useT();
  const { order, sizeColumns, advance } = view;
  const [transport, setTransport] = useState<TransportDetails>({});
  // The part of the advance not yet used on bills. With 5,000 taken and 2,000 used, the hint names
  // 3,000; at zero it falls back to the general payment text.
  const advanceLeft = advance.taken - advance.used;
  // Selects the pending pairs line by line, the same figures that limit the grid.
  const source = useShownFigures(wholesaleQueries.order(order.id), (now) => now.lines.map((line) => line.pending));

  // Adds the transport to the picked lines and the dialog's id. If the call fails, `onBilled`
  // isn't reached and no saved bill is shown.
  async function dispatch(request: PickRequest) {
    const { invoice } = await wholesaleApi.dispatch(order.id, { ...request, transport: compactFields(transport) });
    onBilled(invoice.id);
  }

  return (
    <PickQuantitiesDialog
      title={t('wholesale.order.dispatchTitle', { number: order.number })}
      confirmLabel={t('wholesale.order.makeBill')}
      sizeColumns={sizeColumns}
      lines={pickLinesOf(view)}
      source={source}
      onConfirm={dispatch}
      onClose={onClose}
    >
      <Hint>
        {advanceLeft > 0
          ? t('wholesale.order.payHelpAdvance', { amount: formatRupees(advanceLeft) })
          : t('wholesale.order.payHelp')}
      </Hint>
      <div>
        <Heading>{t('wholesale.tr.title')}</Heading>
        <TransportForm value={transport} onChange={setTransport} />
      </div>
    </PickQuantitiesDialog>
  );
}
