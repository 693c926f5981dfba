/*
 * Shows the money that came in and went out over a range of dates, with a card per payment mode
 * and the entries beneath. Range and mode together select the day book query, whose single answer
 * feeds both the cards and the list. Cash in hand comes from a second query that depends on the
 * end date alone. Socket events about bills, repairs and purchases refresh the figures, and a
 * dialog for transfers opens over the page.
 */
import type { DayBook } from '@mirvo/domain/api/accounts.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useAddressChoice } from '#ui/address.ts';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { FigureList } from '#ui/FigureList.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { cashInHandQuery, dayBookQuery, type ModeChoice } from './api.ts';
import { CashTransferDialog } from './CashTransferDialog.tsx';
import { DayBookEntries } from './DayBookEntries.tsx';
import { modeLabel, modeOptions } from './entries.ts';
import { FLOW_COLOURS } from './flowColumns.tsx';

/**
 * A list of query keys, each of them a list itself, hence the double brackets. It stands outside
 * the component so that the events share one array that stays the same between renders.
 */
const DAY_BOOK = [['daybook']];

// The cash in hand and five modes make six cards, which must fill their rows.
const CARDS = {
  display: 'grid',
  gridTemplateColumns: { xs: 'repeat(2, minmax(0, 1fr))', md: 'repeat(3, minmax(0, 1fr))', xl: 'repeat(6, 1fr)' },
  gap: 1.5,
  mb: 2,
};

/** Half a phone's width holds an amount in lakhs beside its label. */
const MODE_CARD = {
  p: { xs: 1.25, sm: 2 },
  '& dl': { fontSize: { xs: 13, sm: 14 } },
  '& dl > div': { columnGap: 0.5 },
};

/**
 * One mode's opening, in, out and closing figures for the range. The records may lack a mode, so
 * each figure falls back to 0.
 */
function ModeCard({ mode, book: { opening, closing, totals } }: { mode: PaymentMode; book: DayBook }) {
  const t = useT();
  // Hides a mode with nothing to tell, while cash always keeps its card. The totals are tested as
  // an object, not by amount: a mode that opened and closed at 0 but took in and paid out ₹500
  // still appears.
  if (mode !== 'CASH' && !opening[mode] && !closing[mode] && !totals[mode]) return null;
  return (
    <Card component="section" aria-label={modeLabel(mode)} sx={MODE_CARD}>
      <Typography sx={{ fontWeight: 700, mb: 0.5 }}>{modeLabel(mode)}</Typography>
      <FigureList
        rows={[
          { label: t('money.daybook.opening'), figure: formatRupees(opening[mode] ?? 0) },
          { label: t('money.daybook.in'), figure: formatRupees(totals[mode]?.in ?? 0), color: FLOW_COLOURS.IN },
          { label: t('money.daybook.out'), figure: formatRupees(totals[mode]?.out ?? 0), color: FLOW_COLOURS.OUT },
          { label: t('money.daybook.closing'), figure: <b>{formatRupees(closing[mode] ?? 0)}</b> },
        ]}
      />
    </Card>
  );
}

export function DayBookPage() {
  const t = useT();
  // Each header button asks for its own right: a transfer needs the right to create in the day
  // book, while the links ask only about the area they lead to.
  const { can } = useCurrentStaffRights();
  // Starts as today alone. When both ends are equal, the entry list shows times instead of dates.
  const [range, setRange] = useDateRange(() => ({ from: todayIst(), to: todayIst() }));
  const [mode, setMode] = useAddressChoice<ModeChoice>('mode', ['ALL', ...PAYMENT_MODES], 'ALL');
  // This only opens and closes the dialog, which is rendered at all times so that its typed values
  // are kept.
  const [transferring, setTransferring] = useState(false);
  // The mode is part of the query here, so choosing another asks for a different day book instead
  // of filtering the loaded rows.
  const dayBook = useQuery(dayBookQuery(range, mode));
  // This query does not hold the page up. Until it answers, or if it fails without data, the card
  // shows the cash closing from the day book, and 0 if that is missing too; a real 0 is kept,
  // since only null and undefined fall through.
  const cashInHand = useQuery(cashInHandQuery(range.to)).data?.cash;
  // These events are raised by work done elsewhere, so an open page keeps up without a reload. A
  // new event that moves money has to be added here.
  useInvalidateOnSocketEvents({
    'invoice.created': DAY_BOOK,
    'invoice.cancelled': DAY_BOOK,
    'repair.changed': DAY_BOOK,
    'purchase.created': DAY_BOOK,
    'purchase.cancelled': DAY_BOOK,
  });
  // Keeps the order of PAYMENT_MODES. With ALL chosen each mode is tried for a card; with BANK
  // chosen the list is just BANK, and the cash in hand card disappears as well because it looks
  // for CASH in this list.
  const modes = PAYMENT_MODES.filter((one) => mode === 'ALL' || mode === one);

  return (
    <>
      <PageHeader
        title={t('money.daybook.title')}
        subtitle={t('money.daybook.subtitle')}
        actions={
          <>
            {can('daybook', 'create') && (
              <Button variant="contained" startIcon={<SwapHorizIcon />} onClick={() => setTransferring(true)}>
                {t('money.transfer.button')}
              </Button>
            )}
            {can('expenses') && (
              <Button variant="outlined" component={Link} to="/expenses">
                {t('money.exp.title')}
              </Button>
            )}
            {can('daybook') && (
              <Button variant="outlined" component={Link} to="/bank-reco">
                {t('money.reco.title')}
              </Button>
            )}
            {can('settings') && (
              <Button component={Link} to="/opening-balances">
                {t('money.opening.title')}
              </Button>
            )}
          </>
        }
      />
      <FilterBar>
        <DateRangeChips value={range} onChange={setRange} />
      </FilterBar>
      <FilterChips<ModeChoice>
        value={mode}
        onChange={setMode}
        options={[{ value: 'ALL', label: t('money.allModes') }, ...modeOptions(PAYMENT_MODES)]}
      />
      <Loaded query={dayBook}>
        {(book) => (
          <>
            <Box sx={CARDS}>
              {modes.includes('CASH') && (
                <StatCard
                  tone="accent"
                  label={t('money.daybook.cashInHand')}
                  value={formatRupees(cashInHand ?? book.closing.CASH ?? 0)}
                  sub={t('money.daybook.cashInHandOn', { date: formatDate(range.to) })}
                />
              )}
              {modes.map((one) => (
                <ModeCard key={one} mode={one} book={book} />
              ))}
            </Box>
            <DayBookEntries entries={book.rows} oneDay={range.from === range.to} />
          </>
        )}
      </Loaded>
      <CashTransferDialog open={transferring} onClose={() => setTransferring(false)} />
    </>
  );
}
