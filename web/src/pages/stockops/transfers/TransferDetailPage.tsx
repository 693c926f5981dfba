/*
 * Shows one transfer: its header with the actions, its facts, and a card for each article and
 * colour with quantities by size. One query feeds all of these, and a socket event marks it stale,
 * so the page follows changes made elsewhere. Receiving and cancelling are offered only while the
 * transfer is in transit; both refresh transfers and stock, after which the page shows the new
 * status. Cost figures on the challan depend on a special right.
 */
import type { StockTransfer, TransferDetail, TransferGroup } from '@mirvo/domain/api/transfers.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { ColourName } from '#topics/footwear/ColourName.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { printTransferChallan } from '#topics/print/printSlips.ts';
import type { TransferChallan } from '#topics/print/slip/transferChallan.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ItemCard, ItemHead } from '../kit/cards.tsx';
import { SizeCellsTable } from '../kit/SizeCellsTable.tsx';
import { articleTitle, useCostText } from '../kit/texts.ts';
import { cancelTransfer, transferQuery, TRANSFERS, TRANSFERS_AND_STOCK } from './api.ts';
import { ReceiveTransferDialog } from './ReceiveTransferDialog.tsx';
import { TransferStatusChip } from './TransferStatusChip.tsx';

/**
 * `view.transfer.status` decides whether the cards get a received row, so before the goods are
 * received there is no misleading row of zeros.
 */
export function TransferDetailPage() {
  const t = useT();
  const detail = useQuery(transferQuery(useRouteId()));
  // The event invalidates the whole `TRANSFERS` key and not just this id, which covers the other
  // transfer queries stored under it.
  useInvalidateOnSocketEvents({ 'transfer.changed': [TRANSFERS] });
  return (
    <Loaded query={detail} errorHeader={<PageHeader title={t('stockops.transfer.title')} back="/transfers" />}>
      {(view) => (
        <>
          <TransferHeader detail={view} />
          <TransferFacts transfer={view.transfer} />
          <CardGrid columns={{ lg: 2 }}>
            {view.groups.map((group) => (
              <GroupCard
                key={`${group.articleId}|${group.colour}`}
                group={group}
                received={view.transfer.status === 'RECEIVED'}
              />
            ))}
          </CardGrid>
        </>
      )}
    </Loaded>
  );
}

/**
 * Builds the data for the printed challan. Without the right to see cost, the total value and each
 * group's amount are null.
 */
function challanOf({ transfer, from, to, groups }: TransferDetail, seeCost: boolean): TransferChallan {
  // A value missing from the transfer also becomes null. In the object below, `value` has to come
  // after `...transfer`, or the spread would put the original figure back.
  const value = seeCost ? (transfer.value ?? null) : null;
  return {
    ...transfer,
    value,
    from,
    to,
    groups: groups.map((group) => ({ ...group, amount: seeCost ? group.value : null })),
  };
}

/**
 * Printing is possible in every status. Receive and Cancel need both the `IN_TRANSIT` status and
 * the edit right, so they disappear once either action has gone through and the detail has been
 * read again.
 */
function TransferHeader({ detail }: { detail: TransferDetail }) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const runSlipPrint = useSlipPrint();
  // Holds at most one open dialog. The receive dialog is mounted on opening, so its counts start
  // from the detail as it is at that moment and not from when the page was first shown.
  const [dialog, setDialog] = useState<'receive' | 'cancel' | null>(null);
  const { id, number, fromName, toName, status } = detail.transfer;
  // The challan is put together when the print runs, from the detail on screen. Shop and language
  // are handed in by `runSlipPrint`.
  const print = () =>
    runSlipPrint((shop, { lang }) => printTransferChallan(challanOf(detail, special('seeCost')), shop, lang));
  const close = () => setDialog(null);
  return (
    <>
      <PageHeader
        title={
          <TitleWithChips title={number}>
            <TransferStatusChip status={status} />
          </TitleWithChips>
        }
        subtitle={`${fromName} → ${toName}`}
        back="/transfers"
        actions={
          <>
            <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={print}>
              {t('stockops.transfer.printChallan')}
            </Button>
            {status === 'IN_TRANSIT' && can('transfers', 'edit') && (
              <>
                <Button variant="contained" onClick={() => setDialog('receive')}>
                  {t('stockops.transfer.receive')}
                </Button>
                <Button color="error" onClick={() => setDialog('cancel')}>
                  {t('stockops.transfer.cancel')}
                </Button>
              </>
            )}
          </>
        }
      />
      {dialog === 'receive' && <ReceiveTransferDialog detail={detail} onClose={close} />}
      <ConfirmDialog
        open={dialog === 'cancel'}
        danger
        requireReason
        title={t('stockops.transfer.cancelTitle')}
        body={t('stockops.transfer.cancelBody', { from: fromName })}
        confirmLabel={t('stockops.transfer.cancel')}
        onConfirm={(reason) => cancelTransfer(id, reason)}
        refresh={TRANSFERS_AND_STOCK}
        onClose={close}
      />
    </>
  );
}

/**
 * Alerts come first, for a cancelled transfer and for lost pairs, then the facts. Rows that don't
 * apply end up as false, null, undefined or an empty string in the list. Cartons are tested
 * against null so that an entered 0 still shows, while an empty carrier or note drops its row.
 */
function TransferFacts({ transfer }: { transfer: StockTransfer }) {
  const t = useT();
  // `useCostText` is a hook that returns a formatter, hence the two calls in a row. A value of 0
  // or undefined is turned into null first, and the value row is left out if no text comes back.
  const value = useCostText()(transfer.value || null);
  // `lossPairs` goes through `Boolean` below because React renders a bare 0: `0 && …` would print
  // a stray "0" on the page.
  const { status, lossPairs, receiveNote, cartons, carrier, staffName, notes } = transfer;
  return (
    <>
      {status === 'CANCELLED' && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('stockops.transfer.cancelledNote', { reason: transfer.cancelReason ?? '' })}
        </Alert>
      )}
      {Boolean(lossPairs) && (
        <Alert severity="warning" sx={{ mb: 2 }}>
          {t('stockops.transfer.lossNote', { count: lossPairs })}
          {receiveNote && ` — ${receiveNote}`}
        </Alert>
      )}
      <SectionCard>
        <DefinitionList
          rows={[
            [t('common.date'), formatDate(transfer.date)],
            [t('common.pairs'), formatCount(transfer.pairs)],
            status === 'RECEIVED' && [
              t('stockops.transfer.received'),
              joinParts(
                transfer.receivedPairs != null && pairsText(transfer.receivedPairs),
                formatDate(transfer.receivedOn),
                transfer.receivedByName,
              ),
            ],
            value && [t('stockops.transfer.value'), value],
            cartons != null && [t('stockops.transfer.cartons'), cartons],
            carrier && [t('stockops.transfer.carrier'), carrier],
            staffName && [t('stockops.transfer.sentBy'), staffName],
            notes && [t('common.notes'), notes],
          ]}
        />
      </SectionCard>
    </>
  );
}

/**
 * One article in one colour. The sent row is there for every transfer, the received row once the
 * transfer is received, and the short row if the group lost at least one pair.
 */
function GroupCard({ group, received }: { group: TransferGroup; received: boolean }) {
  const t = useT();
  return (
    <ItemCard>
      <ItemHead title={articleTitle(group)} sub={<ColourName colour={group.colour} />} right={pairsText(group.pairs)} />
      <SizeCellsTable
        sizes={group.sizes}
        rows={[
          { label: t('stockops.transfer.sent'), cell: (size) => ({ text: group.qty[size] ?? 0, bold: true }) },
          received && {
            label: t('stockops.transfer.received'),
            // A size without a received figure reads 0, in line with the sent row.
            cell: (size) => ({ text: group.received?.[size] ?? 0, tone: 'IN' }),
          },
          totalPairs(group.loss) > 0 && {
            label: t('stockops.transfer.short'),
            // Sizes without a loss are left empty so that the short ones stand out: with 2 pairs
            // of size 7 missing and size 8 complete, the row shows a single 2, under size 7.
            cell: (size) => (group.loss?.[size] ? { text: group.loss[size], tone: 'ALERT', bold: true } : undefined),
          },
        ]}
      />
    </ItemCard>
  );
}
