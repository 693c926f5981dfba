import { z } from 'zod';
import {
  INCENTIVE_KINDS,
  INCENTIVE_SCOPES,
  MAX_AGED_DAYS,
  MAX_RULE_PRIORITY,
  TARGET_BASES,
  type IncentiveKind,
} from '../incentives.ts';
import { bookDate, id, optionalText, orNull, paise, requiredText } from './fields.ts';
import { payment } from './payments.ts';
import type { Sent } from './sent.ts';
import type { StaffName } from './staff.ts';

const month = z.string().regex(/^\d{4}-(0[1-9]|1[0-2])$/);

export const saveIncentiveRuleRequest = z.object({
  /** Names the rule to change; without it one is added. */
  id: id.nullish(),
  name: requiredText(80),
  scope: z.enum(INCENTIVE_SCOPES).default('ALL'),
  brandId: orNull(id),
  categoryId: orNull(id),
  articleId: orNull(id),
  agedDays: orNull(z.int().min(1).max(MAX_AGED_DAYS)),
  kind: z.enum(INCENTIVE_KINDS).default('PER_PAIR'),
  value: paise,
  fromDate: orNull(bookDate),
  toDate: orNull(bookDate),
  priority: z.int().min(0).max(MAX_RULE_PRIORITY).default(0),
  /** Paid on top of the best base rule, where it would otherwise compete with the base rules. */
  stackable: z.boolean().default(false),
  active: z.boolean().default(true),
});
export type SaveIncentiveRuleRequest = z.input<typeof saveIncentiveRuleRequest>;

export interface IncentiveRule extends Sent<z.output<typeof saveIncentiveRuleRequest>> {
  id: string;
}

const targetSlab = z.object({ basis: z.enum(TARGET_BASES), reach: paise, bonus: paise });
export type IncentiveTargetSlab = z.infer<typeof targetSlab>;

export const saveIncentiveTargetRequest = z.object({
  id: id.nullish(),
  /** Null is everyone. */
  staffId: orNull(id),
  month,
  slabs: z.array(targetSlab).max(50),
  note: optionalText(200),
});
export type SaveIncentiveTargetRequest = z.input<typeof saveIncentiveTargetRequest>;

export interface IncentiveTarget extends Sent<z.output<typeof saveIncentiveTargetRequest>> {
  id: string;
}

export const incentivePayoutRequest = payment.extend({
  id,
  staffId: id,
  date: bookDate,
  /** The period of the statement that is being paid. */
  fromDate: bookDate,
  toDate: bookDate,
  note: optionalText(200).optional(),
});
export type IncentivePayoutRequest = z.infer<typeof incentivePayoutRequest>;

export interface IncentivePayout extends Sent<IncentivePayoutRequest> {
  staffName: string;
  status: 'ACTIVE' | 'CANCELLED';
  cancelReason?: string | null;
}

export const incentiveMonthQuery = z.object({ month });
export const incentivePayoutsQuery = z.object({ staffId: id.optional() });
export const incentiveStatementQuery = incentivePayoutsQuery.extend({ month });

export interface IncentiveSlabProgress extends IncentiveTargetSlab {
  /** Both in the step's basis. */
  achieved: number;
  toGo: number;
  reached: boolean;
}

export interface IncentiveTargetProgress {
  month: string;
  slabs: IncentiveSlabProgress[];
}

export interface IncentiveRuleEarning {
  /** Missing for the flat percentage of the salesman's own record. */
  ruleId?: string;
  name: string;
  kind: IncentiveKind;
  value: number;
  pairs: number;
  amount: number;
}

export interface IncentiveStatementLine {
  lineId: string;
  date: string;
  number: string;
  articleNo: string;
  colour: string;
  size: string;
  qty: number;
  returnedQty: number;
  /** Both of the pairs that the customer kept. */
  taxable: number;
  incentive: number;
}

export interface IncentiveStatement {
  staff: StaffName;
  from: string;
  to: string;
  /** After returns, as `sales` is. */
  pairs: number;
  returnedPairs: number;
  bills: number;
  sales: number;
  incentive: number;
  bonus: number;
  total: number;
  paid: number;
  /** Incentive on pairs that came back in earlier months, beyond what was earned there. */
  owed?: number | null;
  balance: number;
  targets: IncentiveTargetProgress[];
  byRule: IncentiveRuleEarning[];
  lines: IncentiveStatementLine[];
  payouts: Pick<IncentivePayout, 'id' | 'date' | 'mode' | 'status' | 'amount'>[];
}

export interface IncentiveBoardRow {
  staffId: string;
  rank: number;
  name: string;
  me: boolean;
  pairs: number;
  bills: number;
  /** These three are one's own, or for those who may see the staff. */
  sales?: number | null;
  total?: number | null;
  targetProgressBp?: number | null;
}

export interface IncentiveBoard {
  rows: IncentiveBoardRow[];
}
