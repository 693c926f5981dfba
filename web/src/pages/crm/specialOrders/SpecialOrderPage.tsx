/*
 * Shows one special order with its progress, facts and money, and offers the steps the order's
 * status and the staff member's rights allow. The order is fetched by the id in the route and
 * handed down as one view object, so the parts below render from the same answer. Buttons don't
 * post from here: they set which dialog is open, or leave the posting to OrderSteps. A posted
 * answer is written to the query this page reads, and that redraws the screen with the new status.
 */
import type { SpecialOrder, SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
import { isSpecialOrderOpen } from '@mirvo/domain/crm.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { useLocation } from 'react-router';
import { useT } from '#platform/messages.ts';
import { isRecord } from '#platform/record.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { joinTexts } from '#topics/print/format.ts';
import { orderMoney, printOrderSlip } from '#topics/print/slip/orderSlip.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { orderQuery } from './api.ts';
import { OrderDialog, OrderSteps, type OrderDialogKind } from './orderActions.tsx';
import { isAwaited, OrderStatusChip, SpecialOrderStepper } from './OrderStatus.tsx';

/**
 * OrderScreen is rendered from the loaded data, so its state starts with a view at hand. The
 * socket event names the key prefix ['special-orders'], which also covers the ['special-orders',
 * 'one', id] key of this query, so a change made elsewhere refetches the open order.
 */
export function SpecialOrderPage() {
  const view = useQuery(orderQuery(useRouteId()));
  useInvalidateOnSocketEvents({ 'specialOrder.changed': [['special-orders']] });
  return <Loaded query={view}>{(loaded) => <OrderScreen view={loaded} />}</Loaded>;
}

/**
 * At most one dialog is open, because a single state value holds its kind and null means none. The
 * buttons in the money column, the step row and the facts card all set that same value.
 */
function OrderScreen({ view }: { view: SpecialOrderView }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Location state can hold anything, so it is typed unknown and checked with isRecord before
  // created is read.
  const arrival: unknown = useLocation().state;
  // The value is taken once, when the screen mounts; after that only closing the alert changes it.
  // The alert also needs the order to be open, so it disappears when the order is delivered or
  // cancelled in the meantime.
  const [justSaved, setJustSaved] = useState(isRecord(arrival) && Boolean(arrival.created));
  const [dialog, setDialog] = useState<OrderDialogKind | null>(null);
  const printSlip = useSlipPrint();
  const { order } = view;
  const isOpen = isSpecialOrderOpen(order.status);
  // Editing, cancelling and moving the order on need both an open order and the billing edit
  // right. Taking an advance asks for the create right instead, so someone with create but not
  // edit sees the advance button and no cancel button.
  const mayEdit = isOpen && can('billing', 'edit');
  // Shared by the header button and the button in the success alert. The view is read when the
  // button is pressed, so the slip carries the figures of the latest render.
  const print = () => void printSlip((shop, options) => printOrderSlip(view, shop, options));

  // Built ahead of the layout because it goes as one node into the aside of DetailColumns. The
  // advance button is passed as a child and sits inside the card, while the cancel button stays
  // below it.
  const money = (
    <>
      <MoneyCard view={view}>
        {isOpen && can('billing', 'create') && (
          <Button variant="outlined" onClick={() => setDialog('advance')}>
            {t('crm.orders.act.advance')}
          </Button>
        )}
      </MoneyCard>
      {mayEdit && (
        <Button color="error" onClick={() => setDialog('cancel')}>
          {t('crm.orders.act.cancel')}
        </Button>
      )}
    </>
  );

  return (
    <>
      <PageHeader
        title={
          <TitleWithChips title={order.number}>
            <OrderStatusChip status={order.status} size="medium" />
          </TitleWithChips>
        }
        subtitle={joinParts(order.customerName, order.customerPhone)}
        back="/special-orders"
        actions={
          <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={print}>
            {t('crm.orders.printSlip')}
          </Button>
        }
      />
      {justSaved && isOpen && (
        <Alert
          severity="success"
          sx={{ mb: 2, alignItems: 'center' }}
          closeText={t('common.close')}
          onClose={() => setJustSaved(false)}
        >
          <ButtonRow>
            {t('crm.orders.created', { number: order.number })}
            <Button color="inherit" size="small" onClick={print}>
              {t('crm.orders.printSlip')}
            </Button>
          </ButtonRow>
        </Alert>
      )}
      <OrderProgress order={order} />
      <Stack spacing={1} sx={{ mb: 2, '&:empty': { display: 'none' } }}>
        {mayEdit && <OrderSteps order={order} onDialog={setDialog} />}
        {order.status === 'ARRIVED' && order.informedOn && (
          <Hint>{t('crm.orders.informedOn', { date: formatDate(order.informedOn) })}</Hint>
        )}
      </Stack>
      <DetailColumns aside={money}>
        <SectionCard
          title={t('crm.orders.what')}
          actions={
            mayEdit && (
              <Button size="small" startIcon={<EditOutlinedIcon />} onClick={() => setDialog('edit')}>
                {t('common.edit')}
              </Button>
            )
          }
        >
          <OrderFacts order={order} />
        </SectionCard>
      </DetailColumns>
      {dialog && <OrderDialog kind={dialog} view={view} onClose={() => setDialog(null)} />}
    </>
  );
}

/**
 * A cancelled order returns early with its date and reason. This also narrows the status type to
 * what SpecialOrderStepper accepts, so the check has to stay ahead of the stepper.
 */
function OrderProgress({ order }: { order: SpecialOrder }) {
  const t = useT();
  if (order.status === 'CANCELLED')
    return (
      <Alert severity="error" sx={{ mb: 2 }}>
        {joinTexts(' — ', t('crm.orders.cancelledOn', { date: formatDate(order.cancelledOn) }), order.cancelReason)}
      </Alert>
    );
  // Each variant becomes one piece of text: the labels Black and 8 with a qty of 2 give "Black 8 ×
  // 2", and further variants follow after a comma. With no variants the result is an empty string.
  // The count in the message is order.stockQty, not a sum made here.
  const inStock = order.stockVariants
    .map(({ colour, size, qty }) => `${colourLabel(colour)} ${sizeLabel(size)} × ${qty}`)
    .join(', ');
  // The stock notice is limited to orders still awaited. Once the pair is marked as arrived, stock
  // on the shelf no longer matters to this order, even if inStockNow is true.
  return (
    <>
      <SpecialOrderStepper status={order.status} />
      {isAwaited(order) && order.inStockNow && (
        <Alert severity="success" sx={{ mb: 2 }}>
          {joinTexts(' — ', t('crm.orders.inStockHelp', { count: order.stockQty }), inStock)}
        </Alert>
      )}
    </>
  );
}

/**
 * Optional facts are guarded with &&, so a missing one yields a falsy entry in place of a label
 * and value pair. A price of 0 counts as not agreed and gets no row. The expected date has no
 * guard, so its row is passed even when no date is set.
 */
function OrderFacts({ order }: { order: SpecialOrder }) {
  const t = useT();
  return (
    <DefinitionList
      rows={[
        [t('common.article'), order.item],
        [t('common.pairs'), order.qty],
        order.price > 0 && [t('crm.orders.price'), formatRupees(order.price)],
        [t('crm.orders.orderedOn'), formatDate(order.date)],
        [t('crm.orders.expected'), formatDate(order.expectedDate)],
        order.supplierName && [t('crm.orders.supplier'), order.supplierName],
        order.arrivedOn && [t('crm.orderStatus.ARRIVED'), formatDate(order.arrivedOn)],
        order.deliveredOn && [
          t('crm.orderStatus.DELIVERED'),
          joinParts(formatDate(order.deliveredOn), order.invoiceNo),
        ],
        order.note && [t('common.notes'), order.note],
        order.staffName && [t('common.by'), order.staffName],
      ]}
    />
  );
}

function MoneyCard({ view, children }: { view: SpecialOrderView; children: ReactNode }) {
  const t = useT();
  // Figures that orderMoney leaves undefined become 0 and then fail the "> 0" tests below, which
  // drops their rows. The balance gets no default on purpose of that difference: undefined drops
  // its row, while a balance of 0 is still shown, and only one above 0 takes the alert colour.
  const { total = 0, advance, spent = 0, otherPaid = 0, leftOver = 0, balance } = orderMoney(view);
  return (
    <SectionCard title={t('crm.orders.money')}>
      <Stack spacing={1.5}>
        <DefinitionList
          figures
          rows={[
            total > 0 && [t('common.total'), <MoneyText key="total" bold value={total} />],
            [t('crm.orders.advance'), formatRupees(advance)],
            spent > 0 && [t('crm.orders.advanceSpent'), formatRupees(spent)],
            otherPaid > 0 && [t('crm.orders.otherPaid'), formatRupees(otherPaid)],
            leftOver > 0 && [t('crm.orders.leftOver'), formatRupees(leftOver)],
            balance !== undefined && [
              t('crm.orders.balance'),
              <MoneyText key="balance" bold value={balance} color={balance > 0 ? THEME_COLOURS.alert : undefined} />,
            ],
          ]}
        />
        {isSpecialOrderOpen(view.order.status) && <Hint>{t('crm.orders.advanceHelp')}</Hint>}
        {children}
      </Stack>
    </SectionCard>
  );
}
