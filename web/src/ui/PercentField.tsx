import { parsePercentBp } from '@mirvo/domain/money.ts';
import { DecimalField, type NumberFieldProps } from './DecimalField.tsx';

/** Holds basis points, shows percent. */
export function PercentField(props: NumberFieldProps) {
  return <DecimalField {...props} scale={100} parse={parsePercentBp} suffix="%" />;
}
