import type { IncentivePayout, IncentiveRule, IncentiveTarget } from '@mirvo/domain/api/incentives.ts';
import { collection } from '#core/collection.ts';

export const incentiveRules = collection<IncentiveRule>('incentiveRules', { what: 'rule' });
export const incentiveTargets = collection<IncentiveTarget>('incentiveTargets', { what: 'target' });
export const incentivePayouts = collection<IncentivePayout>('incentivePayouts', { what: 'payout' });
