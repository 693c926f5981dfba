import { z } from 'zod';
import { ALL_PAYMENT_MODES, PAYMENT_MODES } from '../paymentModes.ts';
import { toLatinDigits } from '../text.ts';
import { id, paise } from './fields.ts';

/** Money handed over. */
export const payment = z.object({
  mode: z.enum(PAYMENT_MODES),
  amount: paise.min(1),
  txnRef: z.string().trim().max(60).transform(toLatinDigits).nullish(),
  bankAccountId: id.nullish(),
});
export type Payment = z.infer<typeof payment>;

/** A row that settles a bill: money, udhaar, or a balance that is spent. `code` names a gift voucher. */
export const tender = payment.extend({ mode: z.enum(ALL_PAYMENT_MODES), code: z.string().trim().max(40).nullish() });
export type Tender = z.infer<typeof tender>;
