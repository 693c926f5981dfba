/*
 * Lays out a day's summary as four headline figures above two columns of cards, with money in the
 * wider column and the rest of the day in the other. Each card receives the whole summary spread
 * as props and picks out the parts it needs. Some money cards return nothing when they have no
 * data, so no card can count on a neighbour being there.
 */
import type { DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { billsText } from '../texts.ts';
import { ApprovalsUsed, HowTheDayWent, StockCorrections } from './dayCards.tsx';
import { Bills, CashDrawer, DayBookHeads, Expenses, MoneyByMode, OtherMoney } from './moneyCards.tsx';

/** No figure of the money's tables is cut, however long the amounts and their headings. */
const COLUMNS = {
  display: 'grid',
  gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: 'minmax(min-content, 3fr) minmax(0, 2fr)' },
  columnGap: 2,
};

/**
 * On wide screens the first column never gets narrower than its longest unbroken content, which
 * suits money tables that do not wrap. The second may shrink freely, so its tables ask for
 * wrapping.
 */
export function DayCloseSummaryView({ summary }: { summary: DayCloseSummary }) {
  const t = useT();
  // Pairs returned and udhaar given appear as small print under their headline figures, and only
  // when they are not zero.
  const { bills, returns, cash } = summary;
  return (
    <>
      <StatGrid>
        <StatCard
          tone="accent"
          label={t('dayclose.sales')}
          value={formatRupees(bills.value, 0)}
          sub={billsText(bills.count)}
        />
        <StatCard
          label={t('dayclose.pairsSold')}
          value={formatCount(bills.pairs)}
          sub={returns.pairs !== 0 && t('dayclose.pairsBack', { count: returns.pairs })}
        />
        <StatCard label={t('dayclose.expected')} value={formatRupees(cash.expected, 0)} sub={t('dayclose.inDrawer')} />
        <StatCard
          label={t('dayclose.moneyReceived')}
          value={formatRupees(bills.moneyReceived, 0)}
          sub={bills.udhaarGiven !== 0 && t('dayclose.udhaarGivenSub', { amount: formatRupees(bills.udhaarGiven, 0) })}
        />
      </StatGrid>
      <Box sx={COLUMNS}>
        <div>
          <CashDrawer {...summary} />
          <MoneyByMode {...summary} />
          <Bills {...summary} />
          <OtherMoney {...summary} />
          <Expenses {...summary} />
          <DayBookHeads {...summary} />
        </div>
        <div>
          <HowTheDayWent {...summary} />
          <ApprovalsUsed {...summary} />
          <StockCorrections {...summary} />
        </div>
      </Box>
    </>
  );
}
