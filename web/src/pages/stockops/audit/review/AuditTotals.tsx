/*
 * Draws the headline figures of an audit review as four cards, with a row of chips for pairs that
 * need a separate mention. It fetches no totals itself, so the running review and the finished
 * result can both hand theirs in.
 */
import type { AuditReview } from '@mirvo/domain/api/stockAudits.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { formatBpOneDecimal, useCostText } from '../../kit/texts.ts';

/**
 * Pair counts go through formatCount, but the short and excess values go through costText, which
 * has the say over how a cost is worded.
 */
export function AuditTotals({ totals }: Pick<AuditReview, 'totals'>) {
  const t = useT();
  const costText = useCostText();
  // Each key is both the React key and the end of a message key, so 'damagedN' reads
  // 'stockops.audit.damagedN'; renaming one means renaming its message. A chip with a count of 0
  // is left out.
  const chips = [
    { key: 'damagedN', tone: 'error', count: totals.damagedPairs },
    { key: 'secondsN', tone: 'warning', count: totals.secondsPairs },
    { key: 'displayN', tone: 'accent', count: totals.displayPairs },
    { key: 'soldDuringN', tone: 'default', count: totals.soldDuring },
  ] as const;
  // The shrink card is red only above zero; zero and a negative shrink both count as success.
  return (
    <>
      <StatGrid>
        <StatCard
          label={t('stockops.audit.counted')}
          value={formatCount(totals.countedPairs)}
          sub={t('stockops.audit.expectedN', { count: totals.expectedNowPairs })}
        />
        <StatCard
          label={t('stockops.audit.short')}
          tone="error"
          value={formatCount(totals.shortPairs)}
          sub={costText(totals.shortValue)}
        />
        <StatCard
          label={t('stockops.audit.excess')}
          value={formatCount(totals.excessPairs)}
          sub={costText(totals.excessValue)}
        />
        <StatCard
          label={t('stockops.audit.shrinkLabel')}
          tone={totals.shrinkBp > 0 ? 'error' : 'success'}
          value={formatBpOneDecimal(totals.shrinkBp)}
        />
      </StatGrid>
      <ButtonRow sx={{ mb: 2 }}>
        {chips.map(
          ({ key, tone, count }) =>
            count > 0 && <ToneChip key={key} tone={tone} label={t(`stockops.audit.${key}`, { count })} />,
        )}
      </ButtonRow>
    </>
  );
}
