/*
 * Moves a special order through its life: the step buttons, and a dialog for each action that
 * needs input. Marking as arrived and telling the customer post directly from OrderSteps, while
 * the other actions open OrderDialog through the kind its parent holds. After a post that answers
 * with a view, the answer is written into the order's cache entry and ORDER_QUERIES are refreshed,
 * so the page changes at once and the lists, customers and daybook follow.
 */
import type { SpecialOrder, SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQueryClient } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { HeldAdvance } from '#topics/payments/HeldAdvance.tsx';
import { MoneyInDialog } from '#topics/payments/MoneyInDialog.tsx';
import { SettleDialog } from '#topics/payments/SettleDialog.tsx';
import { SupplierSelect } from '#topics/suppliers/SupplierSelect.tsx';
import { useMakeWhatsAppSender } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import {
  addOrderAdvance,
  cancelOrder,
  deliverOrder,
  editOrder,
  markArrived,
  markInformed,
  markOrdered,
  ORDER_QUERIES,
  orderQuery,
} from './api.ts';
import { isAwaited } from './OrderStatus.tsx';
import { orderTerms, type OrderTermsForm } from './orderTerms.ts';

export type OrderDialogKind = 'edit' | 'ordered' | 'deliver' | 'advance' | 'cancel';

/** Shows the order of an answer at once, without waiting for the refresh. */
function useShowAnswer() {
  // The answer is stored under the key of orderQuery, so an open order page redraws from it. Only
  // the three fields that describe the order and its advance are kept; messageParams serves one
  // send and stays out of the cache.
  const queryClient = useQueryClient();
  return ({ order, customerAdvanceBalance, advanceKept }: SpecialOrderView) =>
    queryClient.setQueryData(orderQuery(order.id).queryKey, { order, customerAdvanceBalance, advanceKept });
}

/** The buttons that move an open order on. */
export function OrderSteps({ order, onDialog }: { order: SpecialOrder; onDialog: (kind: OrderDialogKind) => void }) {
  const t = useT();
  const showAnswer = useShowAnswer();
  const whatsApp = useMakeWhatsAppSender();
  const { id, status, customerPhone } = order;
  // The arrival is posted first, because its answer carries the message parameters. The send is
  // not awaited, so the arrival counts as done and is shown without waiting for the message.
  // Without parameters or a phone number nothing is sent.
  async function markAndTell() {
    const answer = await markArrived(id);
    if (answer.messageParams && customerPhone) void whatsApp.send(answer.messageParams);
    return answer;
  }
  const arrive = usePosting(markAndTell, {
    success: t('crm.orders.msg.arrived'),
    refresh: ORDER_QUERIES,
    onSuccess: showAnswer,
  });
  // Marks the customer as informed before sending, since the message parameters come from that
  // answer. There is no onSuccess here: the answer holds no order to show, so the new informed
  // date arrives with the refresh.
  const tell = usePosting(async () => whatsApp.send((await markInformed(id)).messageParams), {
    refresh: ORDER_QUERIES,
  });
  // Shared by all the step buttons, so while either post is running none of them can start another
  // step.
  const step = { size: 'large', disabled: arrive.busy || tell.busy } as const;

  return (
    <ButtonRow>
      {status === 'OPEN' && (
        <Button {...step} variant="contained" onClick={() => onDialog('ordered')}>
          {t('crm.orders.act.ordered')}
        </Button>
      )}
      {isAwaited(order) && (
        <Button {...step} variant={status === 'ORDERED' ? 'contained' : 'outlined'} onClick={() => void arrive.run()}>
          {t('crm.orders.act.arrived')}
        </Button>
      )}
      {status === 'ARRIVED' && (
        <Button {...step} variant="contained" onClick={() => onDialog('deliver')}>
          {t('crm.orders.act.delivered')}
        </Button>
      )}
      {status === 'ARRIVED' && customerPhone && (
        <WhatsAppButton {...step} label={t('crm.orders.act.tell')} onClick={() => tell.run()} />
      )}
      {whatsApp.dialog}
    </ButtonRow>
  );
}

interface DialogProps<Kind> {
  kind: Kind;
  view: SpecialOrderView;
  onClose: () => void;
}

/**
 * Picks the dialog for a kind. The hooks run before the branches, because React needs the same
 * hooks in the same order on each render, whatever the kind is.
 */
export function OrderDialog({ kind, view, onClose }: DialogProps<OrderDialogKind>) {
  const t = useT();
  const { id, number, advanceTotal } = view.order;
  const advances = useShownFigures(orderQuery(id), ({ order }) => order.advanceTotal);
  // The refund is limited both by the advance on this order and by what the customer still has in
  // hand, and never goes below 0. With 500 paid on the order and 300 left in the customer's
  // balance, 300 can be refunded; with a balance of -50, nothing.
  const refundable = ({ order, customerAdvanceBalance }: SpecialOrderView) =>
    Math.max(0, Math.min(order.advanceTotal, customerAdvanceBalance));
  const shared = { subtitle: number, refresh: ORDER_QUERIES, onSuccess: useShowAnswer(), onClose };

  if (kind === 'advance')
    return (
      <MoneyInDialog
        {...shared}
        withDate
        title={t('crm.orders.act.advance')}
        info={<HeldAdvance amount={advanceTotal} />}
        source={advances}
        confirmLabel={t('customers.money.receive')}
        onSubmit={(money) => addOrderAdvance(id, money)}
        success={t('common.saved')}
      />
    );
  // The amount starts from the view on screen, and amountNow works it out again from a fresh read,
  // using the same rule. An empty payments list is sent as no refund at all. The closing message
  // depends on the answer: a non-zero advanceKept is named with its amount.
  if (kind === 'cancel')
    return (
      <SettleDialog
        {...shared}
        danger
        reason
        upTo
        title={t('crm.orders.act.cancel')}
        amount={refundable(view)}
        amountNow={async () => refundable(await readAgain(orderQuery(id)))}
        amountLabel={t('crm.orders.refundable')}
        confirmLabel={t('crm.orders.act.cancelDone')}
        info={advanceTotal > 0 && <Hint>{t('crm.orders.cancelInfo')}</Hint>}
        onSubmit={({ reason, payments }) =>
          cancelOrder(id, { reason, refund: payments.length > 0 ? payments : undefined })
        }
        success={({ advanceKept }) =>
          advanceKept
            ? t('crm.orders.msg.cancelledKept', { amount: formatRupees(advanceKept) })
            : t('crm.orders.msg.cancelled')
        }
      />
    );
  // After the two returns above, kind is narrowed to the keys of STEP_TEXTS. A new kind with
  // neither a branch here nor an entry there fails to compile at this line.
  return <OrderStepDialog kind={kind} view={view} onClose={onClose} />;
}

const STEP_TEXTS = {
  edit: { title: 'crm.orders.editTitle', button: 'common.save', done: 'common.saved' },
  ordered: { title: 'crm.orders.act.ordered', button: 'common.confirm', done: 'crm.orders.msg.ordered' },
  deliver: { title: 'crm.orders.act.delivered', button: 'common.confirm', done: 'crm.orders.msg.delivered' },
} as const;

/**
 * Missing values become empty strings because the form fields hold text. On the way back
 * orderTerms passes these same three texts through unlessBlank.
 */
const termsOf = (order: SpecialOrder): OrderTermsForm => ({
  qty: order.qty,
  price: order.price,
  expectedDate: order.expectedDate ?? '',
  supplierId: order.supplierId ?? '',
  note: order.note ?? '',
});

/**
 * One form serves three steps. It holds all the terms plus the bill number, but each kind shows
 * and sends only its own part, so a delivery posts the bill number and none of the terms.
 */
function OrderStepDialog({ kind, view: { order }, onClose }: DialogProps<keyof typeof STEP_TEXTS>) {
  const t = useT();
  const showAnswer = useShowAnswer();
  const form = useForm({ ...termsOf(order), invoiceNo: '' });
  const { title, button, done } = STEP_TEXTS[kind];
  const terms = orderTerms(form.values);
  // The table only builds the three functions and picks one; nothing is posted until the form is
  // submitted. It is rebuilt on each render, so the chosen function sends the values as last
  // typed. In an edit, an emptied quantity is sent as 1, the fallback in orderTerms.
  const submit = {
    edit: () => editOrder(order.id, terms),
    ordered: () => markOrdered(order.id, { supplierId: terms.supplierId, expectedDate: terms.expectedDate }),
    deliver: () => deliverOrder(order.id, unlessBlank(form.values.invoiceNo)),
  }[kind];

  // The source reads the order again and reduces it to the same terms the form started from. The
  // bill number is not part of that, as it exists only in this form.
  return (
    <FormDialog
      title={t(title)}
      maxWidth="xs"
      compact={kind !== 'edit'}
      submitLabel={t(button)}
      onSubmit={submit}
      source={form.record(async () => termsOf((await readAgain(orderQuery(order.id))).order))}
      success={t(done)}
      refresh={ORDER_QUERIES}
      onSuccess={showAnswer}
      onClose={onClose}
    >
      {kind === 'edit' && (
        <FieldGrid minWidth={120}>
          <IntegerField label={t('common.pairs')} min={1} max={999} {...form.field('qty')} />
          <RupeeField label={t('crm.orders.price')} {...form.field('price')} />
        </FieldGrid>
      )}
      {kind === 'deliver' ? (
        <>
          <Hint>{t('crm.orders.deliverHelp')}</Hint>
          <TextInput
            code="keep"
            label={`${t('crm.orders.billNo')} (${t('common.optional')})`}
            autoFocus
            maxLength={40}
            {...form.field('invoiceNo')}
          />
        </>
      ) : (
        <>
          <DateField look="around" label={t('crm.orders.expected')} clearable {...form.field('expectedDate')} />
          <SupplierSelect label={t('crm.orders.supplier')} {...form.field('supplierId')} />
        </>
      )}
      {kind === 'edit' && <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />}
    </FormDialog>
  );
}
