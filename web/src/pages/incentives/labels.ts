/*
 * Writes out rates, earnings, target slabs and periods as short texts for the incentive pages.
 */
import type { IncentiveRuleEarning, IncentiveTargetSlab } from '@mirvo/domain/api/incentives.ts';
import { formatCount, formatPercent } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';
import { exactRupees, wholeRupees } from '#ui/rupees.ts';

/**
 * The unit of `value` depends on `kind`: 250 is ₹2.50 a pair, but 2.5% as a percentage.
 */
export function rateText({ kind, value }: Pick<IncentiveRuleEarning, 'kind' | 'value'>): string {
  return kind === 'PERCENT' ? formatPercent(value) : t('incentives.perPair', { amount: exactRupees(value) });
}

/**
 * An earning without a rule comes from the flat rate, so its percentage stands in for the name.
 */
export function earningTitle({ ruleId, name, value }: IncentiveRuleEarning): string {
  return ruleId ? name : t('incentives.flat', { pct: formatPercent(value) });
}

export function slabText({ basis, reach }: IncentiveTargetSlab): string {
  return basis === 'PAIRS'
    ? t('incentives.slabPairs', { reach: formatCount(reach) })
    : t('incentives.slabValue', { reach: wholeRupees(reach) });
}

/**
 * A missing end becomes "…", so a period with neither reads "… – …".
 */
export function periodText(from: string | null | undefined, to: string | null | undefined): string {
  return [from, to].map((date) => (date ? formatDate(date) : '…')).join(' – ');
}
