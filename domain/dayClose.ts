export const CASH_NOTE_DENOMINATIONS = [500, 200, 100, 50, 20, 10] as const;

/** Coins are not counted by the piece: they are one entry of this denomination, whose count is their rupees. */
export const COINS = 1;

export const isCoins = ({ denomination }: { denomination: number }) => denomination < 10;

export const denominationAmount = ({ denomination, count }: { denomination: number; count: number }) =>
  denomination * count * 100;

/** The payment modes that held or moved any money. */
export function modesInUse<Balance extends { opening: number; in: number; out: number }>(
  byMode: Record<string, Balance>,
): (Balance & { mode: string })[] {
  return Object.entries(byMode)
    .map(([mode, balance]) => ({ mode, ...balance }))
    .filter((row) => row.opening !== 0 || row.in !== 0 || row.out !== 0);
}

/** The figures of a day's summary that tell of money other than sales and expenses, in their order. */
export const OTHER_MONEY = [
  'receipts',
  'advances',
  'vouchersSold',
  'repairIncome',
  'refunds',
  'supplierPayments',
  'karigarPayments',
  'commissionPaid',
  'deposits',
  'withdrawals',
] as const;
