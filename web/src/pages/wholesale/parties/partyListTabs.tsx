/*
 * Four tabs of the party page, each listing one kind of record for a single customer. Each tab
 * follows the same path: a query narrowed to the customer id, WholesaleLoaded around it, then a
 * WholesaleTable whose columns come mostly from the shared column helpers. They share no state, so
 * each can be mounted and dropped on its own. The receipts tab differs most, as it has to show
 * receipts that no longer count.
 */
import type { ChallanRow, OrderRow } from '@mirvo/domain/api/wholesale/documents.ts';
import type { ChequeRow, ReceiptRow } from '@mirvo/domain/api/wholesale/money.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { countColumn, dateColumn, numberColumn, paiseColumn, rupeesColumn } from '../kit/columns.tsx';
import { billName, noteSentence } from '../kit/text.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';

interface Props {
  customerId: string;
}

/**
 * The receipt's number, with a chip when it has bounced or been cancelled. Bounced is tested
 * first, so a receipt with both flags reads as bounced. The label is worked out for a good receipt
 * too, but is then not shown.
 */
function ReceiptNumber({ number, bounced, cancelled }: ReceiptRow) {
  const t = useT();
  const undone = t(bounced ? 'wholesale.status.cheque.BOUNCED' : 'wholesale.status.bill.CANCELLED');
  return (
    <>
      <b>{number}</b> {(bounced || cancelled) && <ToneChip tone="error" label={undone} />}
    </>
  );
}

/**
 * Lists the bills a receipt was set against, each with its share of the amount. Two allocations
 * give two bill names with their amounts, parted by a comma; a receipt with no allocations gives
 * an empty string.
 */
const againstText = ({ allocations }: ReceiptRow) =>
  allocations.map(({ invoiceNo, amount }) => `${billName(invoiceNo)} ${formatRupees(amount, 0)}`).join(', ');

/**
 * This query takes the bare customer id, while the other three tabs pass it inside a filter
 * object. The rows have no link, so the allocations and notes are shown in the table itself.
 */
export function PartyReceiptsTab({ customerId }: Props) {
  const t = useT();
  const receipts = useQuery(wholesaleQueries.receipts(customerId));
  return (
    <WholesaleLoaded query={receipts}>
      {(rows) => (
        <WholesaleTable<ReceiptRow>
          rows={rows}
          empty={t('wholesale.receipt.none')}
          columns={[
            {
              label: t('wholesale.receipt.no'),
              // The plain text is the number alone; the chip appears only in the drawn node below
              // it.
              text: (receipt) => receipt.number,
              node: (receipt) => <ReceiptNumber {...receipt} />,
              noWrap: true,
            },
            paiseColumn(t('common.amount'), (receipt) => receipt.amount, {
              bold: true,
              // The same test as the chip in ReceiptNumber. Change both together, or an amount
              // could be struck through with no chip to say why.
              struck: (receipt) => receipt.bounced || receipt.cancelled,
            }),
            dateColumn(t('common.date'), (receipt) => receipt.date),
            { label: t('wholesale.cheque.no'), text: (receipt) => receipt.chequeNo },
            { label: t('wholesale.receipt.against'), text: againstText },
            { label: t('common.notes'), text: noteSentence, wideOnly: true },
          ]}
        />
      )}
    </WholesaleLoaded>
  );
}

/**
 * The cheques answer is an object holding rows, not a bare list as in the other tabs, hence the
 * destructuring below. Every row links to the same cheques page, since the link carries no cheque
 * id.
 */
export function PartyChequesTab({ customerId }: Props) {
  const t = useT();
  const cheques = useQuery(wholesaleQueries.cheques({ customerId }));
  return (
    <WholesaleLoaded query={cheques}>
      {({ rows }) => (
        <WholesaleTable<ChequeRow>
          rows={rows}
          empty={t('wholesale.cheque.none')}
          rowLink={() => '/wholesale/cheques'}
          columns={[
            numberColumn(t('wholesale.cheque.no'), (cheque) => cheque.chequeNo, 'cheque'),
            paiseColumn(t('common.amount'), (cheque) => cheque.amount),
            dateColumn(t('wholesale.cheque.date'), (cheque) => cheque.chequeDate),
            { label: t('wholesale.cheque.bank'), text: (cheque) => cheque.bank },
          ]}
        />
      )}
    </WholesaleLoaded>
  );
}

/**
 * Orders with a link from each row to its own page. The pairs column sets dispatched against
 * ordered: 12 sent out of 40 reads "12 / 40". That is text and not a number, so num is set by
 * hand.
 */
export function PartyOrdersTab({ customerId }: Props) {
  const t = useT();
  const orders = useQuery(wholesaleQueries.orders({ customerId }));
  return (
    <WholesaleLoaded query={orders}>
      {(rows) => (
        <WholesaleTable<OrderRow>
          rows={rows}
          empty={t('wholesale.order.none')}
          rowLink={(order) => path`/wholesale/orders/${order.id}`}
          columns={[
            numberColumn(t('wholesale.order.no'), (order) => order.number, 'order'),
            { label: t('common.pairs'), text: (order) => `${order.dispatchedPairs} / ${order.pairs}`, num: true },
            dateColumn(t('common.date'), (order) => order.date),
            dateColumn(t('wholesale.order.expected'), (order) => order.expectedDate),
            rupeesColumn(t('wholesale.col.value'), (order) => order.value),
          ]}
        />
      )}
    </WholesaleLoaded>
  );
}

/**
 * Challans with a link from each row to its own page. A challan without openPairs counts as 0 in
 * the column of pairs still with the party. The kind ends a message key, so each kind needs a
 * message under wholesale.challan.
 */
export function PartyChallansTab({ customerId }: Props) {
  const t = useT();
  const challans = useQuery(wholesaleQueries.challans({ customerId }));
  return (
    <WholesaleLoaded query={challans}>
      {(rows) => (
        <WholesaleTable<ChallanRow>
          rows={rows}
          empty={t('wholesale.challan.none')}
          rowLink={(challan) => path`/wholesale/challans/${challan.id}`}
          columns={[
            numberColumn(t('wholesale.challan.no'), (challan) => challan.number, 'challan'),
            countColumn(t('wholesale.challan.withParty'), (challan) => challan.openPairs ?? 0),
            { label: t('wholesale.challan.kind'), text: (challan) => t(`wholesale.challan.${challan.kind}`) },
            dateColumn(t('common.date'), (challan) => challan.date),
            countColumn(t('common.pairs'), (challan) => challan.pairs),
          ]}
        />
      )}
    </WholesaleLoaded>
  );
}
