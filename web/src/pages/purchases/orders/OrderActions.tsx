/*
 * Renders the actions for one purchase order and a small editor for its expected date. Both
 * exported components take the loaded view and an onChange. The cancel request and the date
 * request each answer with a whole PurchaseOrderView, which goes to onChange, so the parent can
 * show the new state from the answer itself. Both writes also pass refreshPurchasing, which names
 * the other cached reads they may have changed.
 */
import type { PurchaseOrderView } from '@mirvo/domain/api/purchaseOrders.ts';
import { isOrderOpen } from '@mirvo/domain/purchasing.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { openLinkOrNavigate } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { purchaseOrderText } from '#topics/print/slip/purchasePapers.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { useForm } from '#ui/useForm.ts';
import { StartButton } from '../documents/links.tsx';
import { printPurchaseOrder } from '../documents/printPapers.ts';
import { refreshPurchasing } from '../purchasing.ts';
import { cancelOrder, orderQuery, setExpectedDate } from './api.ts';

export interface OrderProps {
  view: PurchaseOrderView;
  onChange: (view: PurchaseOrderView) => void;
}

export function OrderActions({ view: { order, supplier, groups }, onChange }: OrderProps) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const runSlipPrint = useSlipPrint();
  const paper = { ...order, supplier, groups };
  // One received pair is enough to turn cancelling into closing short. Only the wording differs,
  // as cancelOrder is called either way. With 12 pairs ordered and 5 received, the button and
  // title speak of closing short and the body counts pendingPairs; with none received they speak
  // of cancelling and the body is false.
  const closesShort = order.receivedPairs > 0;
  const endLabel = t(closesShort ? 'purchases.orders.closeShort' : 'purchases.orders.cancel');

  // Whether rates appear on the paper depends on the seeCost right of the staff member who prints.
  const print = () =>
    runSlipPrint((shop, { lang }) => printPurchaseOrder(paper, shop, lang, { showRates: special('seeCost') }));
  const send = () =>
    runSlipPrint(async (shop, { lang }) =>
      openLinkOrNavigate(whatsAppChatLink(supplier.phone, purchaseOrderText(paper, shop, lang))),
    );

  return (
    <>
      {isOrderOpen(order) && (
        <StartButton to={path`/purchases/new?order=${order.id}`}>{t('purchases.orders.receive')}</StartButton>
      )}
      <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={print}>
        {t('common.print')}
      </Button>
      <Button variant="outlined" startIcon={<WhatsAppIcon />} onClick={send}>
        {t('common.whatsapp')}
      </Button>
      <CancelForReason
        offered={isOrderOpen(order) && can('purchases', 'edit')}
        variant="outlined"
        label={endLabel}
        title={t(closesShort ? 'purchases.orders.closeShortTitle' : 'purchases.orders.cancelTitle', {
          number: order.number,
        })}
        body={closesShort && t('purchases.orders.closeShortBody', { count: order.pendingPairs })}
        onConfirm={(reason) => cancelOrder(order.id, reason)}
        refresh={refreshPurchasing}
        onSuccess={onChange}
      />
    </>
  );
}

/** The date can be changed until the first pairs come. */
export function EditExpectedDate({ view: { order }, onChange }: OrderProps) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [editing, setEditing] = useState(false);
  // A PARTLY_RECEIVED order already fails this test, although it may still be open for receiving.
  // The return stands after the hooks because React needs the same hooks to run on every render,
  // also when the status changes while the page is shown.
  if (order.status !== 'OPEN' || !can('purchases', 'edit')) return null;
  return (
    <>
      <Button size="small" onClick={() => setEditing(true)}>
        {t('common.edit')}
      </Button>
      {editing && <ExpectedDateDialog order={order} onSuccess={onChange} onClose={() => setEditing(false)} />}
    </>
  );
}

/**
 * The form holds a missing date as an empty string, and onSubmit turns that back into null, so
 * clearing the field removes the date. The first values and the reread source both go through
 * here, which keeps their shapes the same.
 */
const dateOf = ({ expectedDate }: PurchaseOrderView['order']) => ({ date: expectedDate ?? '' });

/**
 * Mounted only while editing, so each opening starts from the date the order has at that moment.
 */
function ExpectedDateDialog({
  order,
  ...dialog
}: Pick<PurchaseOrderView, 'order'> & { onSuccess: OrderProps['onChange']; onClose: () => void }) {
  const t = useT();
  const form = useForm(dateOf(order));
  return (
    <FormDialog
      {...dialog}
      compact
      maxWidth="xs"
      title={t('purchases.orders.expected')}
      onSubmit={() => setExpectedDate(order.id, form.values.date || null)}
      source={form.record(async () => dateOf((await readAgain(orderQuery(order.id))).order))}
      refresh={refreshPurchasing}
    >
      <DateField look="around" autoFocus clearable label={t('common.date')} {...form.field('date')} />
    </FormDialog>
  );
}
