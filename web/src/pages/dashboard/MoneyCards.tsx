/*
 * Shows the money and stock cards of the dashboard: cash in hand, customer credit, supplier dues
 * and stock. Some cards depend on whether the server sent the amount, others on the rights of the
 * staff member, and the stock card is always there. Amounts that were not sent are left out, while
 * counts stay.
 */
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import AccountBalanceWalletOutlinedIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import MenuBookOutlinedIcon from '@mui/icons-material/MenuBookOutlined';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { FigureList } from '#ui/FigureList.tsx';
import { wholeRupees } from '#ui/rupees.ts';
import { BigFigure, CardRow, DashboardCard, Footnote } from './DashboardCard.tsx';
import { alertUnlessZero, countRow, moneyRow, pairsText } from './figures.ts';

/**
 * The tests are for null, not for falsiness, so an empty drawer still shows its card with a zero.
 * The udhaar card appears by right alone: without the outstanding amount it still gives the number
 * of customers.
 */
export function MoneyCards({ cashInHand, udhaar, supplierDues: dues, stock }: DashboardSummary) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The stock card has three outcomes: with the stock and reports rights it opens the stock value
  // report, with stock alone the stock page, and without stock it is no link. An overdue amount of
  // 0 shows in the plain colour, a larger one in the alert colour, and a missing one hides its
  // row.
  return (
    <CardRow>
      {cashInHand != null && (
        <DashboardCard
          title={t('dashboard.cashInHand')}
          icon={AccountBalanceWalletOutlinedIcon}
          to={can('daybook') && '/day-close'}
        >
          <BigFigure>{wholeRupees(cashInHand)}</BigFigure>
          <Footnote>{t('dashboard.cashInHandSub')}</Footnote>
        </DashboardCard>
      )}
      {can('udhaar') && (
        <DashboardCard title={t('dashboard.udhaar')} icon={MenuBookOutlinedIcon} to="/udhaar">
          {udhaar.outstanding != null && (
            <BigFigure color={alertUnlessZero(udhaar.outstanding)}>{wholeRupees(udhaar.outstanding)}</BigFigure>
          )}
          <Footnote>{t('dashboard.customersN', { count: udhaar.customers })}</Footnote>
        </DashboardCard>
      )}
      {dues && (
        <DashboardCard title={t('dashboard.supplierDues')} icon={LocalShippingOutlinedIcon} to="/suppliers">
          {dues.balance != null && <BigFigure>{wholeRupees(dues.balance)}</BigFigure>}
          <FigureList
            rows={[
              countRow(t('dashboard.suppliers'), dues.suppliers),
              moneyRow(t('dashboard.dueThisWeek'), dues.dueThisWeek),
              moneyRow(t('dashboard.overdue'), dues.overdue, alertUnlessZero(dues.overdue)),
            ]}
          />
        </DashboardCard>
      )}
      <DashboardCard
        title={t('dashboard.stock')}
        icon={Inventory2OutlinedIcon}
        to={can('stock') && (can('reports') ? '/reports/stock-value' : '/stock')}
      >
        <BigFigure>{pairsText(stock.pairs)}</BigFigure>
        <FigureList
          rows={[moneyRow(t('dashboard.atMrp'), stock.valueAtMrp), moneyRow(t('dashboard.atCost'), stock.valueAtCost)]}
        />
      </DashboardCard>
    </CardRow>
  );
}
