/*
 * Turns the meta of a report answer into an optional notice and a grid of stat cards. SUMMARIES
 * holds a builder for each report code that has something to show; ReportSummaryCards looks up the
 * code, runs the builder and renders the result. A code without a builder shows neither notice nor
 * cards. The builders share a few helpers that format money and choose a tone.
 */
import type { ReportMeta, ReportResult } from '@mirvo/domain/api/reports.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { numberOrZero } from '@mirvo/domain/reports.ts';
import Alert, { type AlertColor } from '@mui/material/Alert';
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { t, useLanguage, type MessageKey } from '#platform/messages.ts';
import { isRecord } from '#platform/record.ts';
import { joinParts } from '#ui/format.ts';
import { StatCard } from '#ui/StatCard.tsx';
import type { Tone } from '#ui/tones.ts';
import { TaxCheckChip } from './TaxCheckChip.tsx';

/**
 * The value is finished display text. The label doubles as the React key of its card, so labels
 * must differ within one summary.
 */
interface Figure {
  label: string;
  value: string;
  tone?: Tone;
}

interface Summary {
  notice?: ReactNode;
  /**
   * An entry is false when its condition fails, and is skipped when rendering. The whole list may
   * be null when the meta behind it is.
   */
  cards?: (Figure | false)[] | null;
}

/** A record of balances by account counts as their sum. */
function money(label: MessageKey, value: unknown, tone?: Tone): Figure {
  // A single value is wrapped in a list so that both shapes take the same path: a record holding
  // 100 and 250 is formatted as 350, and a plain 350 gives the same text.
  return {
    label: t(label),
    value: formatRupees(sumOf(isRecord(value) ? Object.values(value) : [value], numberOrZero)),
    tone,
  };
}

const notice = (severity: AlertColor, text: string) => (
  <Alert severity={severity} sx={{ mb: 2 }}>
    {text}
  </Alert>
);

/**
 * A figure of 0 gets no tone at all, so red appears only where there is something to see.
 */
const redUnlessZero = (figure: number): Tone | undefined => (figure ? 'error' : undefined);

/**
 * The entries are functions, so their texts are looked up at each render and not once at load. The
 * conditions differ on purpose of the value: a repair income of 0 still gets a card and only a
 * missing one is left out, while blocked credit of 0 gets none. The loyalty notice needs an
 * explicit false, so a missing flag says nothing, whereas a missing tax check shows as failed.
 */
const SUMMARIES: Partial<Record<string, (meta: ReportMeta) => Summary>> = {
  'day-book': ({ opening, totalIn, totalOut, closing }) => ({
    cards: [
      money('reports.meta.opening', opening),
      money('reports.meta.totalIn', totalIn, 'success'),
      money('reports.meta.totalOut', totalOut, 'error'),
      money('reports.meta.closing', closing, 'accent'),
    ],
  }),
  'cash-bank-book': ({ opening, closing }) => ({
    cards: [money('reports.meta.opening', opening), money('reports.meta.closing', closing, 'accent')],
  }),
  'repair-register': ({ income }) => ({
    cards: [income != null && money('reports.meta.repairIncome', income, 'accent')],
  }),
  'gst-itc': ({ itc, blocked }) => ({
    cards: [
      money('reports.meta.itc', itc?.total, 'success'),
      Boolean(blocked) && money('reports.meta.itcBlocked', blocked, 'error'),
    ],
  }),
  'gst-3b': ({ itc, payable, problems }) => ({
    notice: Boolean(problems) && notice('warning', t('reports.gst.problemsCount', { count: problems })),
    cards: [money('reports.meta.itc', itc?.total, 'success'), money('reports.meta.payable', payable?.total, 'accent')],
  }),
  'dead-stock': ({ buckets }) => ({
    cards: (Array.isArray(buckets) ? buckets : []).map(({ days, articles, pairs }) => ({
      label: t('reports.meta.olderThan', { days }),
      value: t('reports.meta.articlesPairs', { articles, pairs: formatCount(pairs) }),
      tone: redUnlessZero(pairs),
    })),
  }),
  'exchange-register': ({ settlement }) => ({
    cards: settlement && [
      {
        label: t('reports.meta.notes'),
        value: joinParts(String(settlement.notes), t('footwear.pairs', { count: formatCount(settlement.pairs) })),
      },
      money('reports.meta.exchanged', settlement.exchange),
      money('reports.meta.keptAsCredit', settlement.credit),
      money('reports.meta.refunded', settlement.refund, redUnlessZero(settlement.refund)),
    ],
  }),
  'loyalty-liability': ({ loyaltyEnabled }) => ({
    notice: loyaltyEnabled === false && notice('info', t('reports.meta.loyaltyOff')),
  }),
  'landing-cost-changes': ({ costJumpAlertBp }) => ({
    notice:
      Boolean(costJumpAlertBp) && notice('info', t('reports.meta.costJump', { pct: formatPercent(costJumpAlertBp) })),
  }),
  'gst-register': ({ check }) => ({ notice: <TaxCheckChip ok={check?.ok === true} /> }),
};

/**
 * With no cards the Box is still rendered, but empty; hiding it then keeps its bottom margin from
 * leaving a gap.
 */
const CARDS = {
  display: 'grid',
  gridTemplateColumns: { xs: 'repeat(2, minmax(0, 1fr))', md: 'repeat(4, minmax(0, 1fr))' },
  gap: 1.5,
  mb: 2,
  '&:empty': { display: 'none' },
};

export function ReportSummaryCards({ answer: { code, meta } }: { answer: ReportResult }) {
  // The result is not used. The builders call the imported t, which is no hook, so this call is
  // what ties the component to the language.
  useLanguage();
  const summary = SUMMARIES[code]?.(meta);
  return (
    <>
      {summary?.notice}
      <Box sx={CARDS}>{summary?.cards?.map((card) => card && <StatCard key={card.label} {...card} />)}</Box>
    </>
  );
}
