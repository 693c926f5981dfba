/*
 * Draws the figures at the top of a supplier's page: balance, overdue amount, pending claims,
 * consigned goods and schemes. The balance is passed in; each of the others has its own query, so
 * a slow or failed one does not hold back the rest. Rights decide which queries run, and some
 * cards lead on to the dues tab or to the consignment and schemes pages for this supplier.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { formatDate } from '#ui/format.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { consignmentReportQuery } from '../consignment/api.ts';
import { schemesQuery } from '../schemes/api.ts';
import { duesQuery, pendingClaimsQuery } from './api.ts';

interface Props {
  supplierId: string;
  /**
   * Null hides the card, while 0 still shows it as settled.
   */
  balance: number | null;
  onShowDues: () => void;
}

/** A figure that could not be loaded is left out. */
export function SupplierFigures({ supplierId, balance, onShowDues }: Props) {
  const t = useT();
  const navigate = useNavigate();
  const { can, special } = useCurrentStaffRights();
  // With no retry, a failed query is given up at once and its card stays away.
  const withCost = { enabled: special('seeCost'), retry: false };
  const dues = useQuery({ ...duesQuery(supplierId), ...withCost }).data;
  // This follows the claims right, not the right to see cost. Staff with just the former see the
  // number of pairs without its value.
  const claims = useQuery({ ...pendingClaimsQuery(supplierId), enabled: can('claims') }).data;
  const consigned = useQuery({ ...consignmentReportQuery(supplierId), ...withCost }).data?.suppliers[0];
  // Asked for without a status, so the card appears even if no scheme is active. Its number counts
  // the active ones: with three schemes, one of them closed, it says 2.
  const schemes = useQuery({ ...schemesQuery({ supplierId }), ...withCost }).data ?? [];
  // A report without a row for the supplier gives overdue 0 and no next due date, and the card
  // still shows.
  const { overdue = 0, nextDueDate } = dues?.rows[0] ?? {};

  return (
    <StatGrid>
      {balance !== null && <BalanceCard balance={balance} />}
      {dues && (
        <StatCard
          label={t('purchases.suppliers.overdue')}
          value={formatRupees(overdue, 0)}
          tone={overdue > 0 ? 'error' : 'default'}
          sub={nextDueDate && t('purchases.suppliers.nextDue', { date: formatDate(nextDueDate) })}
          onClick={onShowDues}
        />
      )}
      {claims && (
        <StatCard
          label={t('purchases.suppliers.claims')}
          value={pairsText(claims.pairs)}
          tone={claims.pairs > 0 ? 'accent' : 'default'}
          sub={withCost.enabled && Boolean(claims.value) && formatRupees(claims.value, 0)}
        />
      )}
      {consigned && consigned.inHand + consigned.toSettle > 0 && (
        <StatCard
          label={t('purchases.consignment.title')}
          value={t('purchases.consignment.inHandPairs', { count: consigned.inHand })}
          sub={consigned.toSettle > 0 && t('purchases.consignment.toSettlePairs', { count: consigned.toSettle })}
          onClick={() => navigate(path`/suppliers/consignment?supplier=${supplierId}`)}
        />
      )}
      {schemes.length > 0 && (
        <StatCard
          label={t('purchases.schemes.title')}
          value={t('purchases.schemes.running', {
            count: schemes.filter(({ scheme }) => scheme.status === 'ACTIVE').length,
          })}
          onClick={() => navigate(path`/suppliers/schemes?supplier=${supplierId}`)}
        />
      )}
    </StatGrid>
  );
}

/**
 * Above zero is money owed to the supplier, below zero an advance. Tone and subtitle carry the
 * sign, so the amount is shown without it: -1200 appears as 1200 in the success tone.
 */
function BalanceCard({ balance }: { balance: number }) {
  const t = useT();
  const figure = { label: t('purchases.suppliers.balance'), value: formatRupees(Math.abs(balance), 0) };
  if (balance > 0) return <StatCard {...figure} tone="error" sub={t('purchases.ledger.added')} />;
  if (balance < 0) return <StatCard {...figure} tone="success" sub={t('purchases.suppliers.advances')} />;
  return <StatCard {...figure} sub={t('purchases.balance.settled')} />;
}
