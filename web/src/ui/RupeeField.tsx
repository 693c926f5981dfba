import { parseRupees } from '@mirvo/domain/money.ts';
import { DecimalField, type NumberFieldProps } from './DecimalField.tsx';

/** Holds paise, shows rupees. */
export function RupeeField(props: NumberFieldProps) {
  return <DecimalField {...props} scale={100} parse={parseRupees} prefix="₹" />;
}
