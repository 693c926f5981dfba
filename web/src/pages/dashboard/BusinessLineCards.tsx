/*
 * Draws one dashboard card of key figures for each line of business that the summary carries. The
 * small helpers at the top of the component turn a line's sales or a count into a labelled row, so
 * retail and wholesale word the same figures alike. Each card hands its rows to FigureList and
 * links to the screen behind them. A section missing from the summary leaves its card out.
 */
import type { DashboardSummary, LineSales } from '@mirvo/domain/api/dashboard.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import FactoryOutlinedIcon from '@mui/icons-material/FactoryOutlined';
import HandymanOutlinedIcon from '@mui/icons-material/HandymanOutlined';
import StorefrontOutlinedIcon from '@mui/icons-material/StorefrontOutlined';
import WarehouseOutlinedIcon from '@mui/icons-material/WarehouseOutlined';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { FigureList } from '#ui/FigureList.tsx';
import { joinParts } from '#ui/format.ts';
import { wholeRupees } from '#ui/rupees.ts';
import { CardRow, DashboardCard } from './DashboardCard.tsx';
import { alertUnlessZero, countRow, moneyRow, pairsText, salesOrPairs } from './figures.ts';

export function BusinessLineCards({ date, lines, retail, wholesale, production, repair }: DashboardSummary) {
  const t = useT();
  // Joins bills and pairs into one figure, so the row takes the whole line and not a single
  // number.
  const billsToday = ({ today }: LineSales) => ({
    label: t('dashboard.todayBills'),
    figure: joinParts(formatCount(today.bills), pairsText(today.pairs)),
  });
  // Leaves the choice between a sum and a pair count to salesOrPairs, while the retail card's row
  // for today reads `sales` directly.
  const thisMonth = ({ month }: LineSales) => ({ label: t('dashboard.monthSales'), figure: salesOrPairs(month) });
  // The count is used twice, as the figure and to pick its colour, so the two cannot disagree.
  const worry = (label: string, count: number) => countRow(label, count, alertUnlessZero(count));

  // Retail needs more than its own data: its card appears when wholesale or production is switched
  // on in `lines`, while the others ask just for their own section. Its link uses the summary's
  // date as both ends, which gives that single day. In the overdue parties row an amount of 0 or
  // none is dropped and the count stands alone, and the colour follows the count. The repair keys
  // are `as const` so that each one fits both the message name and the field of `repair`; the last
  // two go through worry and can be coloured.
  return (
    <CardRow>
      {retail && (lines.wholesale || lines.production) && (
        <DashboardCard
          title={t('dashboard.line.retail')}
          icon={StorefrontOutlinedIcon}
          to={path`/invoices?from=${date}&to=${date}&kind=RETAIL`}
        >
          <FigureList
            rows={[billsToday(retail), moneyRow(t('dashboard.todaySales'), retail.today.sales), thisMonth(retail)]}
          />
        </DashboardCard>
      )}
      {wholesale && (
        <DashboardCard title={t('dashboard.line.wholesale')} icon={WarehouseOutlinedIcon} to="/wholesale/parties">
          <FigureList
            rows={[
              billsToday(wholesale),
              thisMonth(wholesale),
              countRow(t('dashboard.partiesDue'), wholesale.parties),
              moneyRow(t('dashboard.outstanding'), wholesale.outstanding),
              {
                label: t('dashboard.overdueParties'),
                figure: joinParts(
                  formatCount(wholesale.overdueParties),
                  wholesale.overdue ? wholeRupees(wholesale.overdue) : null,
                ),
                color: alertUnlessZero(wholesale.overdueParties),
              },
              countRow(t('dashboard.pendingOrders'), wholesale.pendingOrders),
              countRow(t('dashboard.approvalChallans'), wholesale.approvalChallans),
            ]}
          />
        </DashboardCard>
      )}
      {production && (
        <DashboardCard title={t('dashboard.line.production')} icon={FactoryOutlinedIcon} to="/production/orders">
          <FigureList
            rows={[
              countRow(t('dashboard.openOrders'), production.openOrders),
              worry(t('dashboard.lowMaterials'), production.lowMaterials),
            ]}
          />
        </DashboardCard>
      )}
      {repair && (
        <DashboardCard title={t('dashboard.line.repair')} icon={HandymanOutlinedIcon} to="/repair">
          <FigureList
            rows={[
              ...(['received', 'inWork', 'ready', 'dueToday'] as const).map((key) =>
                countRow(t(`dashboard.repair.${key}`), repair[key]),
              ),
              ...(['overdue', 'unclaimed'] as const).map((key) => worry(t(`dashboard.repair.${key}`), repair[key])),
            ]}
          />
        </DashboardCard>
      )}
    </CardRow>
  );
}
