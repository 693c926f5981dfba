import type { IncentivePayout, IncentiveRule, IncentiveTarget } from '@mirvo/domain/api/incentives.ts';
import { collection } from '#core/collection.ts';

export const incentiveRules = collection<IncentiveRule>('incentiveRules', { what: 'rule' });
export const incentiveTargets = collection<IncentiveTarget>('incentiveTargets', { what: 'target' });
export const incentivePayouts = collection<IncentivePayout>('incentivePayouts', { what: 'payout' });

/** Marks the money of a payout in the day book, where it stands under wages. */
export const INCENTIVE_REF = 'incentivePayout';
