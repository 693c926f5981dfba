interface EarningRules {
  enabled: boolean;
  /** Paise of point value earned for every whole hundred rupees billed. */
  earnPaisePer100: number;
  redeemPaisePerPoint: number;
}

export function loyaltyPointsEarned(amount: number, rules: EarningRules): number {
  if (!rules.enabled || amount <= 0 || rules.redeemPaisePerPoint <= 0 || rules.earnPaisePer100 <= 0) return 0;
  return Math.floor((Math.floor(amount / 10_000) * rules.earnPaisePer100) / rules.redeemPaisePerPoint);
}
