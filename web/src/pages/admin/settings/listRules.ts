import type { BankAccount, ShopSettings } from '@mirvo/domain/api/shop.ts';
import { BP_SCALE, type FootwearGstRule } from '@mirvo/domain/gst.ts';

// The rules of the settings that are lists.

export type MarkdownStep = ShopSettings['markdownLadder'][number];

/** Whether the number in this place is above the one before it. */
export const risesAt = (numbers: readonly number[], index: number) =>
  (numbers[index] ?? 0) > (numbers[index - 1] ?? -1);

export const isRising = (numbers: readonly number[]) => numbers.every((_, index) => risesAt(numbers, index));

export function nextMarkdownStep(steps: readonly MarkdownStep[]): MarkdownStep {
  const { days = 0, percentBp = 0 } = steps.at(-1) ?? {};
  return { days: Math.min(days + 90, 3650), percentBp: Math.min(percentBp + 1000, BP_SCALE) };
}

/** Today on this device's own calendar, which need not be India's. */
function todayLocal(): string {
  const now = new Date();
  return new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 10);
}

/** A new rule repeats the rates of the last, and starts today unless another already does. */
export function nextGstRule(rules: readonly FootwearGstRule[], today = todayLocal()): FootwearGstRule {
  const rates = rules.at(-1) ?? { thresholdPaise: 2500_00, lowBp: 500, highBp: 1800 };
  return { ...rates, from: rules.some(({ from }) => from === today) ? '' : today };
}

/** Of two rules with one date, the later is at fault. */
export function hasOwnDate(rules: readonly FootwearGstRule[], index: number): boolean {
  const date = rules[index]?.from;
  return date !== '' && rules.findIndex(({ from }) => from === date) === index;
}

export function areGstRulesValid(rules: readonly FootwearGstRule[]): boolean {
  return rules.length > 0 && rules.every((rule, index) => hasOwnDate(rules, index) && rule.thresholdPaise > 0);
}

export function tidyBankAccount({ id, name, accountLast4, upiId }: BankAccount): BankAccount {
  return { id, name: name.trim(), accountLast4: accountLast4 || undefined, upiId: upiId?.trim() || undefined };
}
