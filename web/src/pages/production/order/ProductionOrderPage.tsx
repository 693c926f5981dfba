/*
 * Loads one production order by the id in the route and lays out its screen as a column of cards
 * under a header with the order's actions. The same loaded view is passed down to the header and
 * most of the cards, so they describe the same state of the order. Status and the user's rights
 * decide which cards and buttons appear. The header also holds the state for the finish and cancel
 * dialogs and for the result shown after finishing, while starting an order posts straight from
 * its button.
 */
import type { ProductionOrder, ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { isOpenOrder, orderCells } from '@mirvo/domain/production.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { printProductionOrderSheet } from '#topics/print/production/orderSheet.ts';
import { articleTitle } from '#topics/print/production/texts.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { cancelOrder, orderQuery, startOrder } from '../api.ts';
import { OrderStatusChip } from '../kit/chips.tsx';
import { productionErrorText, ProductionLoaded } from '../kit/failures.tsx';
import { pairsGrid } from '../kit/grid.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { CancelDialog, SAVING } from '../kit/saving.tsx';
import { FinishOrderDialog, OrderFinishedDialog } from './FinishOrderDialog.tsx';
import { OrderJobsCard, OrderWorkCard } from './labourCards.tsx';
import { OrderMaterialCard } from './OrderMaterialCard.tsx';
import { StageProgressCard } from './StageProgressCard.tsx';
import { OrderCostCard, OrderResultCard, OrderTimeline, StageStrip } from './standingCards.tsx';

const BACK = '/production/orders';

export function ProductionOrderPage() {
  const t = useT();
  // The view reaches the screen through the render function below, so OrderScreen and the hooks
  // inside it run with a loaded order and need no checks for missing data.
  const query = useQuery(orderQuery(useRouteId()));
  return (
    <ProductionLoaded query={query} errorHeader={<PageHeader back={BACK} title={t('production.orders.title')} />}>
      {(view) => <OrderScreen view={view} />}
    </ProductionLoaded>
  );
}

/**
 * Status picks the cards: a cancelled order loses the stage strip, a finished one gains its
 * result, and stage entry needs an open order with at least one stage, because that card falls
 * back on the first stage as its choice.
 */
function OrderScreen({ view }: { view: ProductionOrderView }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { order, sizes, cost } = view;
  // Used both as the cells of the grid and as the numbers in them. Without an onChange the grid
  // here just shows what was ordered.
  const ordered = orderCells(order.grid);
  return (
    <>
      <OrderHeader view={view} />
      <OrderTimeline order={order} />
      {order.status !== 'CANCELLED' && <StageStrip wip={view.wip} />}
      {order.status === 'DONE' && <OrderResultCard view={view} />}
      {isOpenOrder(order) && order.stages.length > 0 && <StageProgressCard view={view} />}
      <SectionCard title={t('production.orders.orderedTitle')}>
        <PairsGrid cells={ordered} sizes={sizes} value={pairsGrid(ordered)} />
      </SectionCard>
      <OrderMaterialCard view={view} />
      <OrderWorkCard view={view} />
      <OrderJobsCard view={view} />
      {canSeeProductionCost && <OrderCostCard cost={cost ?? {}} finished={order.status === 'DONE'} />}
    </>
  );
}

/**
 * Finishing and cancelling go through dialogs, while starting posts at once. Finish hangs on the
 * order being open, not on it having been started, whereas Start is tied to the PLANNED status.
 */
function OrderHeader({ view }: { view: ProductionOrderView }) {
  const t = useT();
  const { canEdit, canDelete } = useProductionRights();
  const runSlipPrint = useSlipPrint();
  const { order } = view;
  const open = isOpenOrder(order);
  // One value for both dialogs, so finish and cancel cannot be open together.
  const [dialog, setDialog] = useState<'finish' | 'cancel' | null>(null);
  // Kept apart from the dialog state so that closing the finish dialog does not take the result
  // away with it. It holds the order handed over by onFinished, and the result dialog stays until
  // it is closed, even when the order is no longer open and the Finish button has gone.
  const [finished, setFinished] = useState<ProductionOrder | null>(null);
  // The shared SAVING options are spread first so that the ones written after them win. A failed
  // start is shown by the ErrorAlert under the page header, as there is no dialog to carry it.
  const starting = usePosting(() => startOrder(order.id), {
    ...SAVING,
    inline: true,
    success: t('production.orders.started'),
  });
  const close = () => setDialog(null);

  // Editing rights cover finish and start, deletion rights cover cancel, and printing has no
  // condition here. The sheet is printed from the view on screen.
  const actions = (
    <>
      {open && canEdit && (
        <Button variant="contained" onClick={() => setDialog('finish')}>
          {t('production.finish.title')}
        </Button>
      )}
      {order.status === 'PLANNED' && canEdit && (
        <Button variant="outlined" loading={starting.busy} onClick={() => void starting.run()}>
          {t('production.orders.start')}
        </Button>
      )}
      <ReportPrintButton
        label={t('production.orders.printSheet')}
        onPrint={() => runSlipPrint((shop, { lang }) => printProductionOrderSheet(view, shop, lang))}
      />
      {open && canDelete && (
        <Button color="error" onClick={() => setDialog('cancel')}>
          {t('production.orders.cancel')}
        </Button>
      )}
    </>
  );
  return (
    <>
      <PageHeader
        back={BACK}
        title={articleTitle(order)}
        actions={actions}
        subtitle={
          <TitleWithChips title={joinParts(order.number, pairsText(order.totalPairs))}>
            <OrderStatusChip status={order.status} />
          </TitleWithChips>
        }
      />
      <ErrorAlert error={starting.error} errorText={productionErrorText} />
      {dialog === 'finish' && <FinishOrderDialog view={view} onFinished={setFinished} onClose={close} />}
      {finished && <OrderFinishedDialog order={finished} onClose={() => setFinished(null)} />}
      {dialog === 'cancel' && (
        <CancelDialog
          title={t('production.orders.cancelTitle', { no: order.number })}
          body={t('production.orders.cancelBody')}
          confirmLabel={t('production.orders.cancel')}
          onConfirm={(reason) => cancelOrder(order.id, reason)}
          onClose={close}
        />
      )}
    </>
  );
}
